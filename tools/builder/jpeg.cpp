#include "tools/builder/jpeg.h"

#include <stdexcept>

#pragma clang diagnostic push
#pragma clang diagnostic ignored "-Wunused-function"
#pragma clang diagnostic ignored "-Wmissing-field-initializers"
#define STB_IMAGE_WRITE_STATIC
#define STB_IMAGE_WRITE_IMPLEMENTATION
#define STBI_WRITE_NO_STDIO
#include <stb/stb_image_write.h>
#pragma clang diagnostic pop

namespace tess::builder {

Bytes encodeJpeg(const Picture& picture) {
    constexpr int quality = 90;
    Picture upright(picture.width, picture.height);    // the first row on top
    for (int y = 0; y < picture.height; ++y)
        for (int x = 0; x < picture.width; ++x) upright.set(x, y, picture.at(x, picture.height - 1 - y));
    Bytes file;
    auto append = [](void* to, void* data, int size) {
        const auto* bytes = static_cast<const uint8_t*>(data);
        static_cast<Bytes*>(to)->insert(static_cast<Bytes*>(to)->end(), bytes, bytes + size);
    };
    if (!stbi_write_jpg_to_func(append, &file, picture.width, picture.height, 4, upright.pixels.data(), quality))
        throw std::runtime_error("a picture can't be written as a JPEG file");
    return file;
}

}
