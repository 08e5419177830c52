#include "engine/graphics/GlyphAtlas.h"

#include "engine/graphics/LetterPage.h"
#include "engine/graphics/Texture.h"

namespace tess {

Vector2 GlyphAtlas::findPlace(int width, int height) {
    Shelf* best = nullptr;
    for (Shelf& shelf : shelves_) {
        bool fits = shelf.height >= height && shelf.x + width <= pageSize;
        if (fits && (!best || shelf.height < best->height)) best = &shelf;
    }
    int top = shelves_.empty() ? 0 : shelves_.back().y + shelves_.back().height;
    bool wasteful = best && best->height > height * 3 / 2;
    if ((!best || wasteful) && top + height <= pageSize && !pages_.empty()) {
        shelves_.push_back({top, height, 0});
        best = &shelves_.back();
    }
    if (!best) {
        auto page = make<LetterPage>(pageSize);
        page->put(0, 0, whiteSize, whiteSize, Bytes(whiteSize * whiteSize, 255));
        page->shrinks = fromAfar_;
        pages_.push_back(page);
        shelves_ = {{0, std::max(height, whiteSize), whiteSize}};
        best = &shelves_.back();
    }
    Vector2 place(best->x, best->y);
    best->x += width;
    return place;
}

Glyph GlyphAtlas::add(const FontFace::Picture& picture) {
    if (picture.width == 0 || picture.height == 0) return {};
    const int margin = fromAfar_ ? 8 : 1;
    int width = picture.width + margin * 2, height = picture.height + margin * 2;
    if (width > pageSize || height > pageSize) return {};    // such a letter would be larger than any screen needs
    Vector2 place = findPlace(width, height);

    const Asset<LetterPage>& page = pages_.back();
    page->put(static_cast<int>(place.x) + margin, static_cast<int>(place.y) + margin, picture.width, picture.height,
              picture.coverage);

    // The picture takes half of the margin along, since letters have smooth edges.
    float edge = margin * 0.5f;
    Rect pixelsWithEdge(picture.left - edge, picture.top - picture.height - edge, picture.width + margin,
                        picture.height + margin);
    Vector2 uv = (place + edge) / float(pageSize),
            uvSize = Vector2(picture.width + margin, picture.height + margin) / float(pageSize);
    return {page, pixelsWithEdge, {uv.x, uv.y, uvSize.x, uvSize.y}};
}

}
