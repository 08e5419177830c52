#pragma once

#include "engine/graphics/FontFace.h"

#include <vector>

namespace tess {

class LetterPage;
class Texture;

// The picture of a letter for one size.
struct Glyph {
    Asset<Texture> texture;    // none for a blank
    Rect pixels;               // place of the picture relative to the pen, y up
    Rect uv;
};

// White letters on clear ground, packed into textures. When a texture is full, a new one is added, so glyphs stay valid.
class GlyphAtlas {
public:
    // With `fromAfar` letters get a margin that keeps their smaller copies apart.
    explicit GlyphAtlas(bool fromAfar) : fromAfar_(fromAfar) {}
    Glyph add(const FontFace::Picture& picture);
    // Each texture has a white spot here, so that plain areas can be drawn together with letters.
    static constexpr Rect white{1.f / 1024, 1.f / 1024, 2.f / 1024, 2.f / 1024};

private:
    static constexpr int pageSize = 512, whiteSize = 4;
    struct Shelf {
        int y, height, x;    // a shelf holds letters side by side; the next one comes at `x`
    };
    Vector2 findPlace(int width, int height);

    bool fromAfar_;
    std::vector<Asset<LetterPage>> pages_;
    std::vector<Shelf> shelves_;    // the shelves of the last texture
};

}
