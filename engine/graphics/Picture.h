#pragma once

#include "engine/base/Value.h"

#include <span>

namespace tess {

// Pixels as RGBA bytes, bottom row first.
struct Picture {
    Picture() = default;
    Picture(int width, int height, Color32 color = {});

    int width = 0, height = 0;
    Bytes pixels;

    Color32 at(int x, int y) const;
    void set(int x, int y, Color32 color);
};

// PNG or JPEG. The bytes are exactly those of the file. Throws std::runtime_error when it is neither.
Picture decodePicture(std::span<const uint8_t> file);
Picture pictureHeader(std::span<const uint8_t> file);    // the size alone, without pixels
Bytes encodePng(const Picture& picture);
Bytes encodeJpeg(const Picture& picture);    // for large ones without clear parts: a tenth of a PNG file

}
