#include "engine/ui/Image.h"

#include <algorithm>

namespace tess {

void Image::describe(Describe<Image>& image) {
    image.property("texture", &Image::texture, &Image::setTexture)
        .property("uv", &Image::uv, &Image::setUv)
        .property("cut", &Image::isCut, &Image::setCut)
        .property("border", &Image::border, &Image::setBorder)
        .property("fill", &Image::fill, &Image::setFill)
        .property("fillFrom", &Image::fillFrom, &Image::setFillFrom);
}

void Image::paint(Canvas& canvas) const {
    if (!texture_) return;
    Rect area = rect();
    area = {area.x + border_.left, area.y + border_.bottom, area.width - border_.size().x, area.height - border_.size().y};
    Rect shown = uv_;
    if (isCut_ && area.width > 0 && area.height > 0) {
        const Vector2 size(texture_->width(), texture_->height()), room(area.width, area.height);
        const Vector2 part = room / size / std::max(room.x / size.x, room.y / size.y);
        shown = {shown.x + shown.width * (1 - part.x) / 2, shown.y + shown.height * (1 - part.y) / 2, shown.width * part.x,
                 shown.height * part.y};
    }
    canvas.part(area, texture_, shown, color(), fill_, fillFrom_);
}

}
