#pragma once

#include "engine/ui/Canvas.h"
#include "engine/ui/Look.h"
#include "engine/ui/SpriteAtlas.h"
#include "engine/ui/Widget.h"

namespace tess {

// A frame of the look or a picture of an atlas, by its name; nothing when the name is empty or unknown. Its colour is laid
// over it; "plain" is a frame of that colour alone. A frame shows the state of the control on the same object.
class Sprite : public Widget {
    COMPONENT(Sprite, Widget)

public:
    static Sprite& standIn() { return standInOf<Sprite>(); }

    Name sprite() const { return name_; }
    void setSprite(Name name);
    Asset<SpriteAtlas> atlas() const;
    void setAtlas(Asset<SpriteAtlas> atlas);
    bool hasSprite(Name name) const;

    Vector2 nativeSize() const;    // zero for frames
    void takeNativeSize() { setSize(nativeSize()); }
    Padding border() const;    // parts at the sides that keep their size when the picture is stretched
    void setBorder(Padding border);

    float fill() const { return fill_; }    // 0 to 1: how much of it shows
    void setFill(float amount);
    FillFrom fillFrom() const { return fillFrom_; }
    void setFillFrom(FillFrom side);

    // A picture of an atlas stands in the middle, as large as there is room for its shape; else it is stretched.
    bool keepsShape() const { return keepsShape_; }
    void setKeepsShape(bool keeps);

protected:
    Wanted contents(Vector2 room) const override;
    bool isEmpty() const override { return name_.empty(); }
    void paint(Canvas& canvas) const override;
    const Frame* frame() const override;

private:
    void paintFrame(Canvas& canvas, const Frame& frame) const;
    void paintPicture(Canvas& canvas, const SpriteAtlas::Entry& picture) const;
    Asset<SpriteAtlas> ownAtlas() const { return atlas_; }
    Padding ownBorder() const { return border_; }
    Name name_;
    Asset<SpriteAtlas> atlas_;
    Padding border_;
    float fill_ = 1;
    FillFrom fillFrom_ = FillFrom::left;
    bool keepsShape_ = false;
};

}
