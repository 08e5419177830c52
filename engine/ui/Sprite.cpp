/*
 * Draws a name either as a frame of the look, from plain coloured strips, or as a picture of an
 * atlas; a frame goes before a picture of the same name. The setters store a value and ask for new
 * contents or a repaint only when it has changed, and paint() looks the name up anew each time.
 * Frames follow the state of a control on the same object, pictures do not.
 */
#include "engine/ui/Sprite.h"

#include "engine/base/Log.h"
#include "engine/ui/Control.h"

#include <unordered_set>

namespace tess {

void Sprite::describe(Describe<Sprite>& sprite) {
    sprite.property("sprite", &Sprite::sprite, &Sprite::setSprite)
        .property("atlas", &Sprite::ownAtlas, &Sprite::setAtlas)
        .property("border", &Sprite::ownBorder, &Sprite::setBorder)
        .property("fill", &Sprite::fill, &Sprite::setFill)
        .property("fillFrom", &Sprite::fillFrom, &Sprite::setFillFrom)
        .property("keepsShape", &Sprite::keepsShape, &Sprite::setKeepsShape)
        .method("takeNativeSize", &Sprite::takeNativeSize);
}

void Sprite::setSprite(Name name) {
    // Asked before the name changes, since frame() looks up the current one.
    const bool wasFrame = frame();
    if (!assign(*this, name_, name)) return;
    contentsChanged();
    if (wasFrame != (frame() != nullptr)) orderChanged();    // a frame decides the colour of the texts on it
}

// Without an atlas of its own it uses the icons of the look, so a change of look can change the
// picture.
Asset<SpriteAtlas> Sprite::atlas() const { return atlas_ ? atlas_ : look().icons; }

void Sprite::setAtlas(Asset<SpriteAtlas> atlas) {
    if (assign(*this, atlas_, std::move(atlas))) contentsChanged();
}

bool Sprite::hasSprite(Name name) const { return look().frameOf(name) || (atlas() && atlas()->find(name)); }

Vector2 Sprite::nativeSize() const {
    const SpriteAtlas::Entry* picture = atlas() ? atlas()->find(name_) : nullptr;
    return picture ? picture->size : Vector2(0);
}

Padding Sprite::border() const {
    const SpriteAtlas::Entry* picture = atlas() ? atlas()->find(name_) : nullptr;
    // A border of zero counts as not set and gives way to that of the picture.
    return border_ == Padding() && picture ? picture->border : border_;
}

void Sprite::setBorder(Padding border) {
    if (assign(*this, border_, border)) repaint();
}

void Sprite::setFill(float amount) {
    if (assign(*this, fill_, clamp01(amount))) repaint();
}

void Sprite::setFillFrom(FillFrom side) {
    if (assign(*this, fillFrom_, side)) repaint();
}

void Sprite::setKeepsShape(bool keeps) {
    if (assign(*this, keepsShape_, keeps)) repaint();
}

const Frame* Sprite::frame() const {
    Ref<Control> control = get<Control>();
    return look().frameOf(name_, control ? control->state() : State::normal);
}

Widget::Wanted Sprite::contents(Vector2) const {
    Vector2 size = nativeSize();
    // Frames and unknown names have no size of their own and ask for no room.
    if (size == Vector2(0)) return {};
    return {size.x, size.y};
}

void Sprite::paint(Canvas& canvas) const {
    if (const Frame* shown = frame()) {
        paintFrame(canvas, *shown);
        Ref<Control> control = get<Control>();
        // Painted after the frame, so it lies on top; pictures get none.
        const Frame* outline = control && control->isOutlined() ? look().frameOf("outline") : nullptr;
        if (outline) paintFrame(canvas, *outline);
    } else if (const SpriteAtlas::Entry* picture = atlas() ? atlas()->find(name_) : nullptr)
        paintPicture(canvas, *picture);
    else if (static std::unordered_set<Name> missing; !name_.empty() && missing.insert(name_).second)
        logWarning(path() + ": there is no picture and no frame \"" + name_.text() + "\"");
}

void Sprite::paintFrame(Canvas& canvas, const Frame& frame) const {
    // The fill cuts the area before the edges are laid, so a half full bar still has an edge on
    // all its sides.
    Rect area = partOf(rect(), fill_, fillFrom_);
    // Lowers the top and leaves the bottom where it is.
    area.height -= frame.sink;
    if (area.width <= 0 || area.height <= 0) return;
    auto take = [&](const Frame::Edge& edge, Rect strip) {
        if (edge.width > 0) canvas.fill(strip, color() * edge.color);
    };
    take(frame.top, {area.x, area.y + area.height - frame.top.width, area.width, frame.top.width});
    take(frame.bottom, {area.x, area.y, area.width, frame.bottom.width});
    // Top and bottom strips take the full width and the sides only what is left between them. No
    // corner is painted twice, which would show with translucent colours.
    area.y += frame.bottom.width;
    area.height -= frame.bottom.width + frame.top.width;
    take(frame.left, {area.x, area.y, frame.left.width, area.height});
    take(frame.right, {area.x + area.width - frame.right.width, area.y, frame.right.width, area.height});
    area.x += frame.left.width;
    area.width -= frame.left.width + frame.right.width;
    canvas.fill(area, color() * frame.fill, color() * frame.low);
}

// Nine parts when it has a border: the corners keep their size, the rest is stretched.
void Sprite::paintPicture(Canvas& canvas, const SpriteAtlas::Entry& picture) const {
    Rect area = rect();
    if (keepsShape_) {
        // The smaller ratio fits both ways: a picture of 100 by 50 in an area of 200 by 200 is
        // doubled to 200 by 100 and stands 50 above the bottom.
        const float scale = std::min(area.width / picture.size.x, area.height / picture.size.y);
        const Vector2 size = picture.size * scale;
        area = {area.x + (area.width - size.x) / 2, area.y + (area.height - size.y) / 2, size.x, size.y};
    }
    const Rect uv = picture.uv;
    const Color tint = picture.takesColor ? textColor() : color();
    const Padding border = this->border();
    if (border == Padding()) {
        canvas.part(area, atlas()->texture(), uv, tint, fill_, fillFrom_);
        return;
    }
    // Borders are in units of the picture, uv in parts of the texture: if 50 units span 0.25, a
    // border of 10 spans 0.05.
    const Vector2 perUnit = Vector2(uv.width, uv.height) / picture.size;
    // The four cuts between the parts, from the lower left: a width of 100 with borders of 10
    // gives 0, 10, 90 and 100. The uv cuts below must keep the same order, as the loop pairs them
    // by index.
    const float x[] = {0, border.left, area.width - border.right, area.width};
    const float y[] = {0, border.bottom, area.height - border.top, area.height};
    const float u[] = {0, border.left * perUnit.x, uv.width - border.right * perUnit.x, uv.width};
    const float v[] = {0, border.bottom * perUnit.y, uv.height - border.top * perUnit.y, uv.height};
    for (int row = 0; row < 3; ++row) {
        for (int column = 0; column < 3; ++column) {
            canvas.picture({area.x + x[column], area.y + y[row], x[column + 1] - x[column], y[row + 1] - y[row]},
                           atlas()->texture(),
                           {uv.x + u[column], uv.y + v[row], u[column + 1] - u[column], v[row + 1] - v[row]}, tint);
        }
    }
}

}
