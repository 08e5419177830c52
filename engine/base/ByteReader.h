#pragma once

#include "engine/base/ByteWriter.h"

#include <algorithm>
#include <cstring>

namespace tess {

// Reads what a ByteWriter wrote. It looks at the bytes where they are, so they must outlive it.
class ByteReader {
public:
    // What a read past the end gives: a std::out_of_range, or zeros for what is missing.
    enum class PastEnd { fails, zeros };

    explicit ByteReader(ByteView data, PastEnd pastEnd = PastEnd::fails) : data_(data), pastEnd_(pastEnd) {}

    template<PlainNumber T>
    T read() {
        T value{};
        size_t there = available(sizeof value);
        std::memcpy(&value, data_.data() + position_, there);
        position_ += there;
        return value;
    }
    Bytes readBytes(size_t count);
    std::string readText();

    size_t position() const { return position_; }
    void setPosition(size_t position) { position_ = std::min(position, data_.size()); }
    size_t left() const { return data_.size() - position_; }

private:
    size_t available(size_t wanted) const {
        if (wanted <= left()) return wanted;
        if (pastEnd_ == PastEnd::fails) failShort(wanted);
        return left();
    }
    [[noreturn]] void failShort(size_t wanted) const;

    ByteView data_;
    PastEnd pastEnd_;
    size_t position_ = 0;
};

}
