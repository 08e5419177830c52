#include "engine/base/ByteReader.h"

#include <stdexcept>

namespace tess {

Bytes ByteReader::readBytes(size_t count) {
    auto there = data_.subspan(position_, available(count));
    position_ += there.size();
    Bytes bytes(there.begin(), there.end());
    bytes.resize(count);
    return bytes;
}

std::string ByteReader::readText() {
    size_t length = 0;
    for (int shift = 0; shift <= 28; shift += 7) {
        auto group = read<uint8_t>();
        length |= static_cast<size_t>(group & 127) << shift;
        if (group < 128) {
            ByteView text(data_.subspan(position_, available(length)));
            position_ += text.size();
            return std::string(text.text());
        }
    }
    throw std::out_of_range("the length of a text never ends");
}

void ByteReader::failShort(size_t wanted) const {
    throw std::out_of_range(std::to_string(wanted) + " bytes wanted at " + std::to_string(position_) + " where " +
                            std::to_string(left()) + " are left");
}

}
