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

// Reads a PNG or JPEG file. `file` has no further bytes. Throws std::runtime_error when it is neither.
Picture decodePicture(std::span<const uint8_t> file);
Picture pictureHeader(std::span<const uint8_t> file);    // reads the size only; there are no pixels
Bytes encodePng(const Picture& picture);
Bytes encodeJpeg(const Picture& picture);    // for large pictures without transparency: a tenth of the size of a PNG file

}
