#include "engine/graphics/Tiles.h"

#include <algorithm>

namespace tess {

void Tiles::describe(Describe<Tiles>& tiles) { tiles.property("paint", &Tiles::paints, &Tiles::setPaints); }

void Tiles::setPaints(List<Paint> paints) {
    paints_ = std::move(paints);
    int rows = std::max(tilesInRow, (int(paints_.size()) + tilesInRow - 1) / tilesInRow);
    setSize(tilesInRow * pixelsPerMetre, rows * pixelsPerMetre);
}

int Tiles::numberOf(std::string_view paint) const {
    for (size_t i = 0; i < paints_.size(); ++i) {
        if (paints_[i].name == paint) return int(i);
    }
    return -1;
}

Picture Tiles::make() const {
    Picture atlas(width(), height(), {0, 0, 0, 0});
    for (size_t i = 0; i < paints_.size(); ++i) {
        Picture tile = paintTile(paints_[i]);
        int left = int(i) % tilesInRow * tile.width, bottom = atlas.height - (int(i) / tilesInRow + 1) * tile.height;
        for (int y = 0; y < tile.height; ++y) {
            for (int x = 0; x < tile.width; ++x) atlas.set(left + x, bottom + y, tile.at(x, y));
        }
    }
    return atlas;
}

}
