#pragma once

#include "engine/base/Bytes.h"

namespace tess {

// The record of an object in a map. Its size is fixed; reading or writing past the end throws
// std::out_of_range.
class TessStream {
public:
    TessStream() : data(32) {}
    explicit TessStream(Bytes bytes) : data(std::move(bytes)) {}

    uint8_t ReadByte() { return data.at(pos++); }
    uint16_t ReadShort() {
        int low = ReadByte();
        return uint16_t(low | ReadByte() << 8);
    }
    void WriteByte(uint8_t value) { data.at(pos++) = value; }
    void WriteShort(uint16_t value) {
        WriteByte(uint8_t(value));
        WriteByte(uint8_t(value >> 8));
    }

    size_t Length() const { return pos; }
    Bytes ToArray() const { return {data.begin(), data.begin() + std::ptrdiff_t(pos)}; }

    Bytes data;
    size_t pos = 0;
};

}
