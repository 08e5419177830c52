#include "engine/graphics/Picture.h"

#include <algorithm>
#include <memory>
#include <stdexcept>

#pragma clang diagnostic push
#pragma clang diagnostic ignored "-Wunused-function"
#pragma clang diagnostic ignored "-Wmissing-field-initializers"
#define STB_IMAGE_STATIC
#define STB_IMAGE_IMPLEMENTATION
#define STBI_ONLY_PNG
#define STBI_ONLY_JPEG
#define STBI_NO_STDIO
#define STBI_MAX_DIMENSIONS 8192
#include <stb/stb_image.h>
#define STB_IMAGE_WRITE_STATIC
#define STB_IMAGE_WRITE_IMPLEMENTATION
#define STBI_WRITE_NO_STDIO
#include <stb/stb_image_write.h>
#pragma clang diagnostic pop

namespace tess {

namespace {

[[noreturn]] void throwNoPicture() {
    throw std::runtime_error(std::string("not a PNG or JPEG picture: ") + stbi_failure_reason());
}

// Picture files begin with the top row.
[[maybe_unused]] const bool isFlipped = (stbi_flip_vertically_on_write(true), true);

Bytes encode(const Picture& picture, decltype(stbi_write_png_to_func) write, int rowBytesOrQuality) {
    Bytes file;
    auto append = [](void* to, void* data, int size) {
        auto* bytes = static_cast<const uint8_t*>(data);
        static_cast<Bytes*>(to)->insert(static_cast<Bytes*>(to)->end(), bytes, bytes + size);
    };
    if (!write(append, &file, picture.width, picture.height, 4, picture.pixels.data(), rowBytesOrQuality))
        throw std::runtime_error("a picture of " + std::to_string(picture.width) + " x " + std::to_string(picture.height) +
                                 " can't be written");
    return file;
}

}

Picture::Picture(int width, int height, Color32 color) : width(width), height(height), pixels(size_t(width) * height * 4) {
    for (size_t i = 0; i < pixels.size(); i += 4) std::copy_n(&color.r, 4, &pixels[i]);
}

Color32 Picture::at(int x, int y) const {
    const uint8_t* pixel = &pixels.at((size_t(y) * width + x) * 4);
    return {pixel[0], pixel[1], pixel[2], pixel[3]};
}

void Picture::set(int x, int y, Color32 color) { std::copy_n(&color.r, 4, &pixels.at((size_t(y) * width + x) * 4)); }

Picture decodePicture(std::span<const uint8_t> file) {
    Picture picture;
    int channels;
    std::unique_ptr<stbi_uc, void (*)(void*)> decoded(
        stbi_load_from_memory(file.data(), int(file.size()), &picture.width, &picture.height, &channels, 4),
        stbi_image_free);
    if (!decoded) throwNoPicture();
    size_t row = size_t(picture.width) * 4;
    picture.pixels.resize(row * picture.height);
    for (int y = 0; y < picture.height; ++y)
        std::copy_n(decoded.get() + row * (picture.height - 1 - y), row, &picture.pixels[row * y]);
    return picture;
}

Picture pictureHeader(std::span<const uint8_t> file) {
    Picture picture;
    int channels;
    if (!stbi_info_from_memory(file.data(), int(file.size()), &picture.width, &picture.height, &channels)) throwNoPicture();
    return picture;
}

Bytes encodePng(const Picture& picture) { return encode(picture, stbi_write_png_to_func, picture.width * 4); }

Bytes encodeJpeg(const Picture& picture) {
    constexpr int quality = 90;
    return encode(picture, stbi_write_jpg_to_func, quality);
}

}
