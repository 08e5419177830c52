"""lighten.py BUNDLE FOLDER: splits the game's first bundle for pages, so that they start sooner.

base.bundle is what the sign-in needs, and menu.bundle follows it. Sounds come when they are first heard, and the pictures of what can be owned
when they are first seen: in their places stands "later" with what the game must know of them, for page/engine/audio/Vorbis.cpp and
page/engine/ui/atlasPicture.cpp."""
import os
import struct
import sys
import zipfile

bundle, folder = sys.argv[1:]
with zipfile.ZipFile(bundle) as whole, zipfile.ZipFile(os.path.join(folder, 'base.bundle'), 'w') as base, \
        zipfile.ZipFile(os.path.join(folder, 'menu.bundle'), 'w') as menu:
    for entry in whole.infolist():
        data = whole.read(entry)
        if entry.filename.endswith('.ogg'):
            head = data.index(b'\x01vorbis') + 11
            channels, rate = struct.unpack_from('<BI', data, head)
            samples, = struct.unpack_from('<q', data, data.rindex(b'OggS') + 6)
            data = f'later {rate} {channels} {samples} files/{entry.filename}'.encode()
        if entry.filename == 'ui/things.sprites':
            begin = data.index(b'\x89PNG')
            width, height = struct.unpack_from('>II', data, begin + 16)
            data = data[:begin] + f'later {width} {height} {begin} files/{entry.filename}'.encode()
        later = entry.filename.startswith(('maps/', 'ui/things.', 'pictures/modes/'))
        (menu if later else base).writestr(zipfile.ZipInfo(entry.filename), data)
