#include "engine/graphics/LetterPage.h"

#include <epoxy/gl.h>

#include <algorithm>

namespace tess {

namespace {

// Sends white pixels whose alpha is the coverage. Web pages can't take a texture that holds coverage alone.
void send(int level, int y, int width, int rows, const uint8_t* coverage) {
    Bytes pixels(size_t(width) * rows * 2, 255);
    for (size_t i = 0; i < pixels.size() / 2; ++i) pixels[2 * i + 1] = coverage[i];
    glTexSubImage2D(GL_TEXTURE_2D, level, 0, y, width, rows, GL_LUMINANCE_ALPHA, GL_UNSIGNED_BYTE, pixels.data());
}

}

void LetterPage::describe(Describe<LetterPage>&) {}

LetterPage::LetterPage(int size) : coverage_(size_t(size) * size) { setSize(size, size); }

void LetterPage::unload() {
    Texture::unload();
    coverage_.assign(1, 0);
    smaller_.clear();
    page_ = {};
}

void LetterPage::put(int x, int y, int width, int height, const Bytes& letter) {
    for (int row = 0; row < height; ++row)
        std::copy_n(&letter[size_t(height - 1 - row) * width], width, &coverage_[size_t(y + row) * this->width() + x]);
    setSize(this->width(), this->height());    // forgets the picture that was made before this change
    changedFrom_ = changedFrom_ == changedTo_ ? y : std::min(changedFrom_, y);
    changedTo_ = std::max(changedTo_, y + height);
}

Picture LetterPage::make() const {
    Picture picture(width(), height(), {255, 255, 255, 0});
    for (size_t i = 0; i < coverage_.size(); ++i) picture.pixels[i * 4 + 3] = coverage_[i];
    return picture;
}

uint32_t LetterPage::onCard() const {
    if (page_ && changedFrom_ == changedTo_) return page_.id();
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    if (page_) {
        glBindTexture(GL_TEXTURE_2D, page_.id());
        tess::send(0, changedFrom_, width(), changedTo_ - changedFrom_, &coverage_[size_t(changedFrom_) * width()]);
    } else {
        page_ = GpuHandle(GpuHandle::Kind::texture);
        changedFrom_ = 0;
        changedTo_ = height();
        glBindTexture(GL_TEXTURE_2D, page_.id());
        for (int level = 0, size = width(); size > 0 && (level == 0 || shrinks); ++level, size /= 2)
            glTexImage2D(GL_TEXTURE_2D, level, GL_LUMINANCE_ALPHA, size, size, 0, GL_LUMINANCE_ALPHA, GL_UNSIGNED_BYTE,
                         nullptr);
        tess::send(0, 0, width(), height(), coverage_.data());
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, shrinks ? GL_LINEAR_MIPMAP_NEAREST : GL_LINEAR);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
        for (GLenum axis : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T}) glTexParameteri(GL_TEXTURE_2D, axis, GL_CLAMP_TO_EDGE);
    }
    if (shrinks) sendSmaller();
    glPixelStorei(GL_UNPACK_ALIGNMENT, 4);
    changedFrom_ = changedTo_ = 0;
    return page_.id();
}

void LetterPage::sendSmaller() const {
    if (smaller_.empty()) {
        smaller_.emplace_back();
        for (int size = width() / 2; size > 0; size /= 2) smaller_.emplace_back(size_t(size) * size);
    }
    const Bytes* larger = &coverage_;
    int from = changedFrom_, to = changedTo_;
    for (int level = 1, size = width() / 2; size > 0; ++level, size /= 2) {
        Bytes& half = smaller_[size_t(level)];
        from /= 2;
        to = std::min((to + 1) / 2, size);
        for (int y = from; y < to; ++y) {
            const uint8_t *low = &(*larger)[size_t(y) * 4 * size], *high = low + size_t(size) * 2;
            for (int x = 0; x < size; ++x)
                half[size_t(y) * size + x] = uint8_t((low[2 * x] + low[2 * x + 1] + high[2 * x] + high[2 * x + 1]) / 4);
        }
        tess::send(level, from, size, to - from, &half[size_t(from) * size]);
        larger = &half;
    }
}

}
