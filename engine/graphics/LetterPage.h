#pragma once

#include "engine/graphics/Texture.h"

namespace tess {

// White letters on clear ground, one byte a pixel, here and on the graphics card.
class LetterPage : public Texture {
    RECORD(LetterPage, Texture)

public:
    LetterPage() : LetterPage(1) {}
    explicit LetterPage(int size);

    // Its lower left corner comes to that place; its bytes begin with the top row.
    void put(int x, int y, int width, int height, const Bytes& letter);
    uint32_t onCard() const override;

protected:
    Picture make() const override;
    void unload() override;

private:
    void sendSmaller() const;

    Bytes coverage_;
    mutable GpuHandle page_;
    mutable int changedFrom_ = 0, changedTo_ = 0;    // rows that the card does not have yet
};

}
