#include "engine/graphics/GlyphAtlas.h"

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
        Picture clear(pageSize, pageSize, {255, 255, 255, 0});
        for (int i = 0; i < whiteSize * whiteSize; ++i) clear.set(i % whiteSize, i / whiteSize, {});
        auto page = make<Texture>(std::move(clear));
        page->repeats = false;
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
    if (width > pageSize || height > pageSize) return {};    // a letter larger than any screen asks for
    Vector2 place = findPlace(width, height);

    Picture pixels(picture.width, picture.height, {255, 255, 255, 0});
    for (int y = 0; y < picture.height; ++y) {
        const uint8_t* row = &picture.coverage[(picture.height - 1 - y) * picture.width];
        for (int x = 0; x < picture.width; ++x) pixels.pixels[(y * picture.width + x) * 4 + 3] = row[x];
    }
    const Asset<Texture>& page = pages_.back();
    page->setPixels(static_cast<int>(place.x) + margin, static_cast<int>(place.y) + margin, pixels);

    // Half of the margin goes along, since letters are smooth at their edges.
    float edge = margin * 0.5f;
    Rect pixelsWithEdge(picture.left - edge, picture.top - picture.height - edge, picture.width + margin, picture.height + margin);
    Vector2 uv = (place + edge) / float(pageSize), uvSize = Vector2(picture.width + margin, picture.height + margin) / float(pageSize);
    return {page, pixelsWithEdge, {uv.x, uv.y, uvSize.x, uvSize.y}};
}

}
