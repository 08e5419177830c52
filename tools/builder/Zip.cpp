#include "tools/builder/Zip.h"

#include <zlib.h>

namespace tess::builder {

namespace {

void put(Bytes& out, uint64_t value, int bytes) {
    for (int i = 0; i < bytes; ++i) out.push_back(static_cast<uint8_t>(value >> (8 * i)));
}

// The fields that a member's own header and its entry in the directory share.
void putMember(Bytes& out, const std::string& name, const Bytes& data) {
    constexpr uint16_t version = 20, flagUtf8 = 0x800, stored = 0, midnight = 0, firstDay = 0x21;
    put(out, version, 2);
    put(out, flagUtf8, 2);
    put(out, stored, 2);
    put(out, midnight, 2);
    put(out, firstDay, 2);    // the same content gives the same file
    put(out, crc32(0, data.data(), static_cast<uInt>(data.size())), 4);
    put(out, data.size(), 4);
    put(out, data.size(), 4);
    put(out, name.size(), 2);
    put(out, 0, 2);
}

}

Bytes zip(const std::map<std::string, Bytes>& files) {
    Bytes out, directory;
    for (const auto& [name, data] : files) {
        size_t offset = out.size();
        put(out, 0x04034b50, 4);
        putMember(out, name, data);
        out.insert(out.end(), name.begin(), name.end());
        out.insert(out.end(), data.begin(), data.end());

        put(directory, 0x02014b50, 4);
        put(directory, 20, 2);
        putMember(directory, name, data);
        put(directory, 0, 6);    // no comment, first disk, no attributes
        put(directory, 0, 4);
        put(directory, offset, 4);
        directory.insert(directory.end(), name.begin(), name.end());
    }
    size_t start = out.size();
    out.insert(out.end(), directory.begin(), directory.end());
    put(out, 0x06054b50, 4);
    put(out, 0, 4);
    put(out, files.size(), 2);
    put(out, files.size(), 2);
    put(out, directory.size(), 4);
    put(out, start, 4);
    put(out, 0, 2);
    return out;
}

}
