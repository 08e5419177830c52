#pragma once

#include "engine/base/ByteWriter.h"

#include <algorithm>
#include <cstring>

namespace tess {

// Reads the format of ByteWriter. The reader doesn't copy the bytes, so they must outlive it.
class ByteReader {
public:
    // The result of a read past the end: an exception std::out_of_range, or zeros for the missing bytes.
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
