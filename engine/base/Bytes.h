#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace tess {

using Bytes = std::vector<uint8_t>;

// The bytes of a buffer or of a text, without a copy.
class ByteView : public std::span<const uint8_t> {
public:
    ByteView() = default;
    ByteView(const uint8_t* data, size_t size) : span(data, size) {}
    ByteView(const Bytes& bytes) : span(bytes) {}
    ByteView(std::span<const uint8_t> bytes) : span(bytes) {}
    ByteView(std::string_view text) : span(reinterpret_cast<const uint8_t*>(text.data()), text.size()) {}
    ByteView(const std::string& text) : ByteView(std::string_view(text)) {}
    ByteView(const char* text) : ByteView(std::string_view(text)) {}

    std::string_view text() const { return {reinterpret_cast<const char*>(data()), size()}; }
};

}
