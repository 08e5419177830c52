#include "tools/builder/Raster.h"

namespace tess::builder {

Raster::Raster(int width, int height, int steps)
    : width_(width * steps),
      height_(height * steps),
      steps_(steps),
      depth_(static_cast<size_t>(width_ * height_), 1e9f),
      colors_(depth_.size(), Color{0, 0, 0, 0}) {}

Picture Raster::picture() const {
    Picture picture(width_ / steps_, height_ / steps_, {0, 0, 0, 0});
    const auto places = static_cast<float>(steps_ * steps_);
    for (int y = 0; y < picture.height; ++y) {
        for (int x = 0; x < picture.width; ++x) {
            Vector3 sum(0);
            float drawn = 0;
            for (int step = 0; step < steps_ * steps_; ++step) {
                const int row = y * steps_ + step / steps_, column = x * steps_ + step % steps_;
                const Color& color = colors_[static_cast<size_t>(row * width_ + column)];
                sum += glm::min(Vector3(color.r, color.g, color.b), Vector3(1)) * color.a;
                drawn += color.a;
            }
            if (drawn > 0) picture.set(x, y, toBytes({sum.x / drawn, sum.y / drawn, sum.z / drawn, drawn / places}));
        }
    }
    return picture;
}

Color tileColor(const Texture& atlas, int tile, Vector2 uv) {
    const Picture& picture = atlas.picture();
    const int inRow = atlas.tilesInRow, size = picture.width / inRow;
    auto within = [&](float place) {
        return static_cast<int>((place - std::floor(place)) * static_cast<float>(size)) % size;
    };
    return toFloats(
        picture.at(tile % inRow * size + within(uv.x), picture.height - (tile / inRow + 1) * size + within(uv.y)));
}

}
