/*
 * Reads ZIP archives with uncompressed members, from a file or from bytes in memory. The
 * constructors find the size and turn the directory at the archive's end into the list of members;
 * read() later goes to a member's own header, takes the data behind it and compares the checksum.
 * Both get their bytes from bytesAt(), which checks the range and hides where the archive lives.
 * Reads from a file move one shared stream, so threads must not read from the same archive at
 * once.
 */
#include "engine/assets/Archive.h"

#include "engine/base/ByteReader.h"

#include <zlib.h>

#include <algorithm>
#include <stdexcept>
#include <utility>

namespace tess {

namespace {

constexpr uint32_t memberMark = 0x04034b50, entryMark = 0x02014b50, endMark = 0x06054b50;
constexpr size_t memberHeader = 30, endRecord = 22;

// The comma fold reads from left to right and drops the values: uint32_t and uint16_t together
// skip 6 bytes.
template<class... T>
void skip(ByteReader& reader) {
    (reader.read<T>(), ...);
}

}

Archive::Archive(const std::string& file) : file_(file, std::ios::binary | std::ios::ate) {
    if (!file_) throw std::runtime_error("can't open " + file);
    size_ = static_cast<size_t>(file_.tellg());
    try {
        readDirectory();
    } catch (const std::exception& error) {
        throw std::runtime_error(file + ": " + error.what());
    }
}

// The size is taken from bytes_, not from the parameter, which has been moved from by then. This
// needs bytes_ to be declared before size_ in the class.
Archive::Archive(Bytes bytes) : bytes_(std::move(bytes)), size_(bytes_.size()) { readDirectory(); }

void Archive::readDirectory() {
    // The end record must be the last 22 bytes. For a file of 10 bytes the place becomes 0 instead
    // of wrapping around, and bytesAt() then throws because 22 bytes aren't there.
    const Bytes last = bytesAt(size_ - std::min(size_, endRecord), endRecord);
    ByteReader end(last);
    if (end.read<uint32_t>() != endMark) throw std::runtime_error("no archive, or a cut one");
    skip<uint32_t, uint16_t>(end);    // disks
    const auto count = end.read<uint16_t>();
    const auto size = end.read<uint32_t>(), place = end.read<uint32_t>();

    const Bytes directory = bytesAt(place, size);
    ByteReader entries(directory);
    members_.reserve(count);
    for (int i = 0; i < count; ++i) {
        if (entries.read<uint32_t>() != entryMark) throw std::runtime_error("an archive with a damaged directory");
        skip<uint32_t, uint16_t>(entries);    // versions and flags
        const auto way = entries.read<uint16_t>();
        skip<uint32_t>(entries);    // time of the last change
        Member member;
        member.checksum = entries.read<uint32_t>();
        member.size = entries.read<uint32_t>();
        skip<uint32_t>(entries);    // size when unpacked
        const auto nameSize = entries.read<uint16_t>(), extraSize = entries.read<uint16_t>(),
                   commentSize = entries.read<uint16_t>();
        skip<uint32_t, uint32_t>(entries);    // disk and attributes
        member.place = entries.read<uint32_t>();
        const Bytes name = entries.readBytes(nameSize);
        member.name.assign(name.begin(), name.end());
        // Steps over the two parts of variable length, so that the next round starts at the mark
        // of the next entry.
        entries.setPosition(entries.position() + extraSize + commentSize);
        if (way != 0) throw std::runtime_error(member.name + " is compressed");
        members_.push_back(std::move(member));
    }
}

Bytes Archive::bytesAt(size_t place, size_t count) const {
    // Subtracting keeps a huge count from overflowing a sum. With a size of 100, place 90 and
    // count 20 fail because only 10 bytes are left.
    if (place > size_ || count > size_ - place) throw std::runtime_error("an archive is cut");
    if (!file_.is_open()) return {bytes_.begin() + ptrdiff_t(place), bytes_.begin() + ptrdiff_t(place + count)};
    Bytes bytes(count);
    file_.seekg(std::streamoff(place));
    if (!file_.read(reinterpret_cast<char*>(bytes.data()), std::streamsize(count))) {
        // Without this the stream would stay in its failed state, and later reads of other members
        // would fail too.
        file_.clear();
        throw std::runtime_error("an archive can't be read");
    }
    return bytes;
}

Bytes Archive::read(const Member& member) const {
    const Bytes header = bytesAt(member.place, memberHeader);
    ByteReader reader(header);
    if (reader.read<uint32_t>() != memberMark) throw std::runtime_error(member.name + " isn't where it should be");
    // The lengths of the name and the extra part are the last 4 bytes of the header, at 30 - 4 =
    // 26. They are read here because the extra part may differ in length from the one in the
    // directory.
    reader.setPosition(memberHeader - 2 * sizeof(uint16_t));
    const auto nameSize = reader.read<uint16_t>(), extraSize = reader.read<uint16_t>();
    Bytes data = bytesAt(member.place + memberHeader + nameSize + extraSize, member.size);
    if (crc32(0, data.data(), static_cast<uInt>(data.size())) != member.checksum)
        throw std::runtime_error(member.name + " is damaged");
    return data;
}

void Archive::check() const {
    for (const Member& member : members_) read(member);
}

}
