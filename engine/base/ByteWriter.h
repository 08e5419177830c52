#pragma once

#include "engine/base/Bytes.h"

#include <bit>
#include <concepts>
#include <type_traits>

namespace tess {

static_assert(std::endian::native == std::endian::little, "readers and writers copy numbers as they are");

template<class T>
concept PlainNumber = std::is_arithmetic_v<T> || std::is_enum_v<T>;

// Numbers in little-endian form, texts with their length in front.
class ByteWriter {
public:
    template<PlainNumber T>
    void write(T value) {
        write(ByteView(reinterpret_cast<const uint8_t*>(&value), sizeof value));
    }
    void write(ByteView bytes) { data_.insert(data_.end(), bytes.begin(), bytes.end()); }
    // The length is written in groups of 7 bits, low ones first; the high bit says that more follow.
    void writeText(std::string_view text) {
        size_t length = text.size();
        for (; length > 127; length >>= 7) write(static_cast<uint8_t>(length | 128));
        write(static_cast<uint8_t>(length));
        write(ByteView(text));
    }

    size_t position() const { return data_.size(); }
    const Bytes& data() const { return data_; }
    Bytes take() { return std::move(data_); }

private:
    Bytes data_;
};

}
