#include "engine/graphics/Texture.h"

#include "engine/assets/Bundle.h"
#include "engine/base/Log.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <bit>
#include <initializer_list>
#include <thread>

namespace tess {

namespace {

constexpr int tileLevels = 3;

// A picture of half the size. Each pixel is the mean of four; clear pixels don't darken the others.
Picture halved(const Picture& from) {
    Picture half(std::max(from.width / 2, 1), std::max(from.height / 2, 1));
    const size_t right = from.width > 1 ? 4 : 0, above = from.height > 1 ? size_t(from.width) * 4 : 0;
    uint8_t* to = half.pixels.data();
    for (int y = 0; y < half.height; ++y) {
        const uint8_t* a = &from.pixels[size_t(y) * 2 * above];
        for (int x = 0; x < half.width; ++x, a += 2 * right, to += 4) {
            const uint8_t *b = a + right, *c = a + above, *d = c + right;
            const int alpha = a[3] + b[3] + c[3] + d[3];
            for (int i = 0; i < 3; ++i) {
                if (alpha == 4 * 255)
                    to[i] = uint8_t((a[i] + b[i] + c[i] + d[i]) / 4);
                else
                    to[i] = uint8_t(alpha ? (a[i] * a[3] + b[i] * b[3] + c[i] * c[3] + d[i] * d[3]) / alpha : 0);
            }
            to[3] = uint8_t(alpha / 4);
        }
    }
    return half;
}

// Copies are computed here, because software renderers would first compile a program for each format.
std::vector<Picture> smallerOnes(const Picture& picture) {
    std::vector<Picture> smaller;
    for (const Picture* last = &picture; last->width > 1 || last->height > 1; last = &smaller.back())
        smaller.push_back(halved(*last));
    return smaller;
}

void sendLevel(int level, const Picture& picture) {
    glTexSubImage2D(GL_TEXTURE_2D, level, 0, 0, picture.width, picture.height, GL_RGBA, GL_UNSIGNED_BYTE,
                    picture.pixels.data());
}

Picture cut(const Picture& from, int left, int bottom, int size) {
    Picture part(size, size);
    for (int y = 0; y < size; ++y)
        std::copy_n(&from.pixels[(size_t(bottom + y) * from.width + left) * 4], size_t(size) * 4,
                    &part.pixels[size_t(y) * size * 4]);
    return part;
}

// The octagon around the pixels that aren't clear. A smooth picture reaches half a pixel further.
Texture::Outline outlineOf(const Picture& picture, bool isSmooth) {
    constexpr uint8_t clear = 3;
    const float margin = isSmooth ? 0.5f : 0;
    const Vector2 size(picture.width, picture.height);
    Vector2 low(1), high(0);
    float lowSum = 2, highSum = 0, lowDifference = 1, highDifference = -1;    // of x and y
    for (int y = 0; y < picture.height; ++y) {
        for (int x = 0; x < picture.width; ++x) {
            if (picture.at(x, y).a <= clear) continue;
            const Vector2 from = glm::max((Vector2(x, y) - margin) / size, 0.f),
                          to = glm::min((Vector2(x, y) + 1.f + margin) / size, 1.f);
            low = glm::min(low, from);
            high = glm::max(high, to);
            lowSum = std::min(lowSum, from.x + from.y);
            highSum = std::max(highSum, to.x + to.y);
            lowDifference = std::min(lowDifference, from.x - to.y);
            highDifference = std::max(highDifference, to.x - from.y);
        }
    }
    if (low.x >= high.x) return {};
    return {Vector2(low.x, lowSum - low.x),    {lowSum - low.y, low.y},       {highDifference + low.y, low.y},
            {high.x, high.x - highDifference}, {high.x, highSum - high.x},    {highSum - high.y, high.y},
            {lowDifference + high.y, high.y},  {low.x, low.x - lowDifference}};
}

bool hasPanes(const Picture& tile) {
    for (size_t i = 3; i < tile.pixels.size(); i += 4) {
        if (tile.pixels[i] > 0 && tile.pixels[i] < 128) return true;
    }
    return false;
}

}

void Texture::describe(Describe<Texture>& texture) {
    texture.field("smooth", &Texture::smooth)
        .field("repeats", &Texture::repeats)
        .field("shrinks", &Texture::shrinks)
        .field("tilesInRow", &Texture::tilesInRow);
}

Texture::Texture(const Texture& other)
    : Resource(other),
      Listed(other),
      smooth(other.smooth),
      repeats(other.repeats),
      shrinks(other.shrinks),
      tilesInRow(other.tilesInRow),
      picture_(other.picture_),
      file_(other.file_),
      width_(other.width_),
      height_(other.height_) {}

const Picture& Texture::picture() const {
    if (picture_.pixels.empty()) picture_ = make();
    return picture_;
}

void Texture::decodeAhead() {
    if (whole_ || ahead_.valid() || file_.empty()) return;
    const bool hasHelp = std::thread::hardware_concurrency() > 1;
    ahead_ = std::async(hasHelp ? std::launch::async : std::launch::deferred,
                        [file = std::span<const uint8_t>(file_), isShrinking = shrinks] {
                            Picture whole = decodePicture(file);
                            Levels levels;
                            if (isShrinking) levels = smallerOnes(whole);
                            levels.push_back(std::move(whole));
                            return levels;
                        });
}

Picture Texture::make() const {
    try {
        if (ahead_.valid()) {
            smaller_ = ahead_.get();
            Picture whole = std::move(smaller_.back());
            smaller_.pop_back();
            return whole;
        }
        if (!file_.empty()) return decodePicture(file_);
    } catch (const std::exception& error) {    // the file's head was in order, the rest is damaged
        logError("the picture " + path() + " is blank: " + error.what());
    }
    return Picture(width_, height_);
}

void Texture::setPicture(Picture picture) {
    setSize(picture.width, picture.height);
    picture_ = std::move(picture);
}

void Texture::load(Bytes file) {
    Picture header = pictureHeader(file);
    Picture decoded;
    if (whole_ || tiles_) decoded = decodePicture(file);    // the texture is visible, so a broken file must not empty it
    setSize(header.width, header.height);
    picture_ = std::move(decoded);
    file_ = std::move(file);
}

void Texture::setSize(int width, int height) {
    ahead_ = {};
    smaller_.clear();
    width_ = width;
    height_ = height;
    picture_ = {};
    file_.clear();
    whole_ = {};
    tiles_ = {};
    outline_ = {};
}

void Texture::unload() { setSize(1, 1); }

uint32_t Texture::onCard() const {
    if (!whole_) send();
    return whole_.id();
}

const Texture::Outline& Texture::outline() const {
    if (!outline_) outline_ = outlineOf(picture(), smooth);
    return *outline_;
}

uint32_t Texture::tilesOnCard() const {
    if (!tiles_) sendTiles();
    return tiles_.id();
}

uint32_t Texture::kind() const {
    auto kindOf = [](std::initializer_list<bool> traits) {
        uint32_t kind = 0;
        for (const bool trait : traits) kind = kind * 2 + trait;
        return kind;
    };
    // Drivers repeat textures with such sides in another way.
    auto isPowerOfTwo = [](int size) { return std::has_single_bit(unsigned(size)); };
    if (!isAtlas()) {
        const bool isRepeating = repeats && !isPixel(), isSharp = !smooth && !isPixel();
        return kindOf({false, isPowerOfTwo(width_), isPowerOfTwo(height_), hasLevels(), isRepeating, isSharp});
    }
    const int size = std::max(width_ / tilesInRow, 1);
    return kindOf({true, isPowerOfTwo(size), isPowerOfTwo(tilesInRow * std::max(height_ / size, 1)), false, false, false});
}

uint64_t Texture::tilesWithPanes() const {
    tilesOnCard();
    return panes_;
}

void Texture::send() const {
    whole_ = GpuHandle(GpuHandle::Kind::texture);
    glBindTexture(GL_TEXTURE_2D, whole_.id());
    const int levels = hasLevels() ? std::bit_width(unsigned(std::max(width_, height_))) : 1;
    glTexStorage2D(GL_TEXTURE_2D, levels, GL_RGBA8, width_, height_);
    sendLevel(0, picture());
    const bool isSmooth = smooth || isPixel();
    GLint small = hasLevels() ? isSmooth ? GL_LINEAR_MIPMAP_NEAREST : GL_NEAREST_MIPMAP_NEAREST
                  : isSmooth  ? GL_LINEAR
                              : GL_NEAREST;
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, small);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, isSmooth ? GL_LINEAR : GL_NEAREST);
    for (GLenum axis : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T})
        glTexParameteri(GL_TEXTURE_2D, axis, repeats && !isPixel() ? GL_REPEAT : GL_CLAMP_TO_EDGE);
    if (hasLevels()) {
        if (smaller_.empty()) smaller_ = smallerOnes(picture());
        for (int level = 1; const Picture& smaller : smaller_) sendLevel(level++, smaller);
    }
    smaller_.clear();
    if (!file_.empty()) picture_ = {};    // frees the pixels, since the smaller file can be decoded again
}

void Texture::sendTiles() const {
    tiles_ = GpuHandle(GpuHandle::Kind::texture);
    glBindTexture(GL_TEXTURE_2D_ARRAY, tiles_.id());
    int size = std::max(width_ / tilesInRow, 1), rows = std::max(height_ / size, 1);
    int levels = std::min<int>(tileLevels, std::bit_width(unsigned(size)));
    glTexStorage3D(GL_TEXTURE_2D_ARRAY, levels, GL_RGBA8, size, size, tilesInRow * rows);
    panes_ = 0;
    for (int tile = 0; tile < tilesInRow * rows; ++tile) {
        Picture part = cut(picture(), tile % tilesInRow * size, (rows - 1 - tile / tilesInRow) * size, size);
        if (hasPanes(part)) panes_ |= uint64_t(1) << tile % 64;
        for (int level = 0; level < levels; ++level) {
            if (level) part = halved(part);
            glTexSubImage3D(GL_TEXTURE_2D_ARRAY, level, 0, 0, tile, part.width, part.height, 1, GL_RGBA, GL_UNSIGNED_BYTE,
                            part.pixels.data());
        }
    }
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_MIN_FILTER, GL_NEAREST_MIPMAP_NEAREST);
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_MAG_FILTER, GL_NEAREST);
    if (!file_.empty()) picture_ = {};
}

namespace {

Asset<Resource> readPicture(Bytes file, const std::string&) { return make<Texture>(std::move(file)); }
Asset<Resource> readPixels(Bytes file, const std::string&) {
    auto texture = make<Texture>(std::move(file));
    texture->smooth = false;
    return texture;
}
const AssetReader png("png", &Texture::staticType, readPicture);
const AssetReader jpeg("jpg", &Texture::staticType, readPicture);
const AssetReader pixels("pixels", &Texture::staticType, readPixels);    // a PNG file

}

Asset<Texture> plainTexture(Color32 color) { return make<Texture>(Picture(1, 1, color)); }

}
