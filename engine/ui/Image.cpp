#include "engine/ui/Image.h"

namespace tess {

void Image::describe(Describe<Image>& image) {
    image.property("texture", &Image::texture, &Image::setTexture)
        .property("uv", &Image::uv, &Image::setUv)
        .property("border", &Image::border, &Image::setBorder)
        .property("fill", &Image::fill, &Image::setFill)
        .property("fillFrom", &Image::fillFrom, &Image::setFillFrom);
}

void Image::paint(Canvas& canvas) const {
    if (!texture_) return;
    Rect area = rect();
    area = {area.x + border_.left, area.y + border_.bottom, area.width - border_.size().x, area.height - border_.size().y};
    canvas.part(area, texture_, uv_, color(), fill_, fillFrom_);
}

}
