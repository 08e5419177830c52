#include "engine/ui/Image.h"

namespace tess {

void Image::describe(Describe<Image>& image) {
    image.property("texture", &Image::texture, &Image::setTexture)
        .property("uv", &Image::uv, &Image::setUv)
        .property("covers", &Image::covers, &Image::setCovers)
        .property("border", &Image::border, &Image::setBorder)
        .property("fill", &Image::fill, &Image::setFill)
        .property("fillFrom", &Image::fillFrom, &Image::setFillFrom);
}

void Image::paint(Canvas& canvas) const {
    if (!texture_) return;
    Rect area = rect();
    area = {area.x + border_.left, area.y + border_.bottom, area.width - border_.size().x, area.height - border_.size().y};
    Rect uv = uv_;
    if (covers_ && area.width > 0 && area.height > 0) {
        const float wide = uv.width * static_cast<float>(texture_->width()) * area.height, high = uv.height * static_cast<float>(texture_->height()) * area.width;
        const Vector2 shown = glm::min(Vector2(high / wide, wide / high), Vector2(1)) * Vector2(uv.width, uv.height);
        uv = {uv.x + (uv.width - shown.x) / 2, uv.y + (uv.height - shown.y) / 2, shown.x, shown.y};
    }
    canvas.part(area, texture_, uv, color(), fill_, fillFrom_);
}

}
