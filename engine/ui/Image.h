#pragma once

#include "engine/ui/Canvas.h"
#include "engine/ui/Widget.h"

namespace tess {

// Shows a texture, or the picture of a camera. Without either it shows nothing.
class Image : public Widget {
    COMPONENT(Image, Widget)

public:
    static Image& standIn() { return standInOf<Image>(); }

    const Asset<Texture>& texture() const { return texture_; }
    void setTexture(Asset<Texture> texture) { change(texture_, std::move(texture)); }
    Rect uv() const { return uv_; }    // of the texture; beyond 0 to 1 it repeats
    void setUv(Rect uv) { change(uv_, uv); }
    bool covers() const { return covers_; }    // keeps the shape of the picture and cuts off its sides
    void setCovers(bool covers) { change(covers_, covers); }
    Padding border() const { return border_; }    // stays free; a negative one reaches past the widget's sides
    void setBorder(Padding border) { change(border_, border); }
    float fill() const { return fill_; }
    void setFill(float amount) { change(fill_, clamp01(amount)); }
    FillFrom fillFrom() const { return fillFrom_; }
    void setFillFrom(FillFrom side) { change(fillFrom_, side); }

protected:
    void paint(Canvas& canvas) const override;

private:
    Rect shownIn(const Rect& area) const;
    template<class T>
    void change(T& field, T value) {
        if (assign(*this, field, std::move(value))) repaint();
    }

    Asset<Texture> texture_;
    Rect uv_{0, 0, 1, 1};
    bool covers_ = false;
    Padding border_;
    float fill_ = 1;
    FillFrom fillFrom_ = FillFrom::left;
};

}
