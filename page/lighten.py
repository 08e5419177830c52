"""lighten.py BUNDLE LIGHTER: the same bundle without its sounds, which a page fetches when they are first heard.

In the place of each stands "later", its rate, its channels and its length; page/engine/audio/Vorbis.cpp reads that."""
import struct
import sys
import zipfile

with zipfile.ZipFile(sys.argv[1]) as whole, zipfile.ZipFile(sys.argv[2], 'w') as lighter:
    for entry in whole.infolist():
        data = whole.read(entry)
        if entry.filename.endswith('.ogg'):
            head = data.index(b'\x01vorbis') + 11
            channels, rate = struct.unpack_from('<BI', data, head)
            samples, = struct.unpack_from('<q', data, data.rindex(b'OggS') + 6)
            data = f'later {rate} {channels} {samples} files/{entry.filename}'.encode()
        lighter.writestr(zipfile.ZipInfo(entry.filename), data)
