#include "tools/builder/atlas.h"

#include "engine/base/ByteWriter.h"

#include <algorithm>
#include <map>

namespace tess::builder {

namespace {

constexpr int margin = 4;    // keeps smaller copies of neighbours apart

// Clear pixels take the colour of their neighbours, so that smooth edges don't turn dark.
void bleed(AtlasPicture& icon) {
    Picture& picture = icon.picture;
    const Picture drawn = picture;
    for (int y = 0; y < picture.height; ++y) {
        for (int x = 0; x < picture.width; ++x) {
            Color32 pixel = drawn.at(x, y);
            if (pixel.a > 0) {
                icon.isWhite &= pixel.a < 128 || (pixel.r > 250 && pixel.g > 250 && pixel.b > 250);
                continue;
            }
            Color32 best{255, 255, 255, 0};
            uint8_t strongest = 0;
            for (int v = std::max(y - 1, 0); v <= std::min(y + 1, picture.height - 1); ++v) {
                for (int u = std::max(x - 1, 0); u <= std::min(x + 1, picture.width - 1); ++u) {
                    Color32 near = drawn.at(u, v);
                    if (near.a > strongest) best = {near.r, near.g, near.b, 0}, strongest = near.a;
                }
            }
            picture.set(x, y, best);
        }
    }
}

// On shelves, the highest first. Gives the height of it all.
int pack(const std::vector<AtlasPicture*>& pictures, int width) {
    std::vector<AtlasPicture*> order = pictures;
    std::sort(order.begin(), order.end(), [](AtlasPicture* a, AtlasPicture* b) {
        return a->picture.height != b->picture.height ? a->picture.height > b->picture.height : a->name < b->name;
    });
    int x = 0, y = 0, shelf = 0;
    for (AtlasPicture* next : order) {
        int needed = next->picture.width + margin * 2;
        if (x + needed > width) x = 0, y += shelf, shelf = 0;
        next->x = x + margin;
        next->y = y + margin;
        x += needed;
        shelf = std::max(shelf, next->picture.height + margin * 2);
    }
    return y + shelf;
}

}

void writeAtlas(Source& source, std::vector<AtlasPicture> pictures, float pixelsPerUnit) {
    int width = 256;
    std::map<std::pair<int, Bytes>, AtlasPicture*> places;    // equal pictures share one
    std::vector<AtlasPicture*> placed;
    for (AtlasPicture& next : pictures) {
        bleed(next);
        while (next.picture.width + margin * 2 > width) width *= 2;
        if (places.try_emplace({next.picture.width, next.picture.pixels}, &next).second) placed.push_back(&next);
    }
    int height = pack(placed, width);
    while (height > width) height = pack(placed, width *= 2);
    for (AtlasPicture& next : pictures) {
        const AtlasPicture& place = *places.at({next.picture.width, next.picture.pixels});
        next.x = place.x, next.y = place.y;
    }

    Picture all(width, height, {255, 255, 255, 0});
    ByteWriter atlas;
    atlas.write(static_cast<uint32_t>(pictures.size()));
    for (const AtlasPicture& next : pictures) {
        const Picture& picture = next.picture;
        for (int y = 0; y < picture.height; ++y) {
            for (int x = 0; x < picture.width; ++x) all.set(next.x + x, next.y + y, picture.at(x, y));
        }
        atlas.writeText(next.name);
        for (float number : {float(next.x) / width, float(next.y) / height, float(picture.width) / width,
                             float(picture.height) / height, picture.width / pixelsPerUnit, picture.height / pixelsPerUnit})
            atlas.write(number);
        atlas.write(next.isWhite);
    }
    atlas.write(ByteView(encodePng(all)));
    source.write("sprites", atlas.take());
}

}
