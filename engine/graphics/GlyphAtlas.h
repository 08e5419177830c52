#pragma once

#include "engine/graphics/FontFace.h"

#include <vector>

namespace tess {

class LetterPage;
class Texture;

// A letter as it was drawn for one size.
struct Glyph {
    Asset<Texture> texture;    // none: a blank
    Rect pixels;               // from the pen, y up
    Rect uv;
};

// White letters on clear ground, packed into textures. A full one gets a successor, so what was handed out stays valid.
class GlyphAtlas {
public:
    // Pictures that are also drawn from afar need a margin that holds their smaller copies apart.
    explicit GlyphAtlas(bool fromAfar) : fromAfar_(fromAfar) {}
    Glyph add(const FontFace::Picture& picture);
    // Each page has a white spot, so that plain areas can be drawn together with letters.
    static constexpr Rect white{1.f / 1024, 1.f / 1024, 2.f / 1024, 2.f / 1024};

private:
    static constexpr int pageSize = 512, whiteSize = 4;
    struct Shelf {
        int y, height, x;    // letters are put side by side from x on
    };
    Vector2 findPlace(int width, int height);

    bool fromAfar_;
    std::vector<Asset<LetterPage>> pages_;
    std::vector<Shelf> shelves_;    // of the last page
};

}
