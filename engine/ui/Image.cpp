#include "engine/ui/Image.h"

#include "engine/graphics/Texture.h"

#include <algorithm>

namespace tess {

void Image::describe(Describe<Image>& image) {
    image.property("texture", &Image::texture, &Image::setTexture)
        .property("uv", &Image::uv, &Image::setUv)
        .property("covers", &Image::covers, &Image::setCovers)
        .property("border", &Image::border, &Image::setBorder)
        .property("fill", &Image::fill, &Image::setFill)
        .property("fillFrom", &Image::fillFrom, &Image::setFillFrom);
}

// The middle part of the picture, in the shape of the area.
Rect Image::shownIn(const Rect& area) const {
    const float wide = uv_.width * static_cast<float>(texture_->width()) * area.height;
    const float high = uv_.height * static_cast<float>(texture_->height()) * area.width;
    const Vector2 shown = Vector2(uv_.width * std::min(high / wide, 1.f), uv_.height * std::min(wide / high, 1.f));
    return {uv_.x + (uv_.width - shown.x) / 2, uv_.y + (uv_.height - shown.y) / 2, shown.x, shown.y};
}

void Image::paint(Canvas& canvas) const {
    if (!texture_) return;
    Rect area = rect();
    area = {area.x + border_.left, area.y + border_.bottom, area.width - border_.size().x, area.height - border_.size().y};
    canvas.part(area, texture_, covers_ && area.width > 0 && area.height > 0 ? shownIn(area) : uv_, color(), fill_,
                fillFrom_);
}

}
