#pragma once

#include "engine/graphics/Texture.h"

namespace tess {

// A texture of white letters on clear ground, with one byte per pixel.
class LetterPage : public Texture {
    RECORD(LetterPage, Texture)

public:
    LetterPage() : LetterPage(1) {}
    explicit LetterPage(int size);

    // Puts a letter with its lower left corner at x, y. The letter's bytes begin with the top row.
    void put(int x, int y, int width, int height, const Bytes& letter);
    uint32_t onCard() const override;
    uint32_t kind() const override { return Texture::kind() | 1 << 8; }

protected:
    Picture make() const override;
    void unload() override;

private:
    void sendSmaller() const;

    Bytes coverage_;
    mutable std::vector<Bytes> smaller_;    // for each level of the texture; the first one is empty
    mutable GpuHandle page_;
    mutable int changedFrom_ = 0, changedTo_ = 0;    // rows that were changed since they were last sent to the graphics card
};

}
