#include "engine/base/ByteWriter.h"
#include "engine/graphics/Picture.h"
#include "tools/builder/Recipe.h"
#include "tools/builder/svg.h"

#include <algorithm>
#include <sstream>

namespace tess::builder {

namespace {

struct Icon {
    std::string name;
    Picture picture;
    int x = 0, y = 0;
    bool isWhite = true;    // then it takes the colour of texts
};

constexpr int margin = 4;    // keeps smaller copies of neighbours apart

// Clear pixels take the colour of their neighbours, so that smooth edges don't turn dark.
void bleed(Icon& icon) {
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
int pack(std::vector<Icon>& icons, int width) {
    std::vector<Icon*> order;
    for (Icon& icon : icons) order.push_back(&icon);
    std::sort(order.begin(), order.end(), [](Icon* a, Icon* b) {
        return a->picture.height != b->picture.height ? a->picture.height > b->picture.height : a->name < b->name;
    });
    int x = 0, y = 0, shelf = 0;
    for (Icon* icon : order) {
        int needed = icon->picture.width + margin * 2;
        if (x + needed > width) x = 0, y += shelf, shelf = 0;
        icon->x = x + margin;
        icon->y = y + margin;
        x += needed;
        shelf = std::max(shelf, icon->picture.height + margin * 2);
    }
    return y + shelf;
}

// "pixels 3": all SVG files of the folder beside it, drawn with so many pixels a unit, become one atlas.
void buildAtlas(Source& source) {
    std::istringstream words(source.text());
    std::string word;
    float pixels = 0;
    if (!(words >> word >> pixels) || word != "pixels" || pixels <= 0)
        throw Mistake(1, "an atlas says how many pixels a unit has: \"pixels 3\"");

    std::vector<Icon> icons;
    int width = 256;
    for (const std::string& path : source.list(source.stem(), "svg")) {
        source.read(path);
        Icon& icon = icons.emplace_back();
        icon.name = std::filesystem::path(path).stem().string();
        icon.picture = decodePicture(drawSvg(source.file(path), pixels));
        bleed(icon);
        while (icon.picture.width + margin * 2 > width) width *= 2;
    }
    int height = pack(icons, width);
    while (height > width) height = pack(icons, width *= 2);

    Picture all(width, width, {255, 255, 255, 0});
    ByteWriter atlas;
    atlas.write(static_cast<uint32_t>(icons.size()));
    for (const Icon& icon : icons) {
        const Picture& picture = icon.picture;
        for (int y = 0; y < picture.height; ++y) {
            for (int x = 0; x < picture.width; ++x) all.set(icon.x + x, icon.y + y, picture.at(x, y));
        }
        atlas.writeText(icon.name);
        for (float number : {float(icon.x) / width, float(icon.y) / width, float(picture.width) / width,
                             float(picture.height) / width, picture.width / pixels, picture.height / pixels})
            atlas.write(number);
        atlas.write(icon.isWhite);
    }
    atlas.write(ByteView(encodePng(all)));
    source.write("sprites", atlas.take());
}
const Recipe atlases("atlas", buildAtlas);

}

}
