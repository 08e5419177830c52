#pragma once

#include "engine/ui/Image.h"

// Pictures that reach past their frame where the screen is wider or higher than the interface was made for.
namespace tess {

class DownScale : public Component {
    COMPONENT(DownScale, Component)

public:
    Ref<Image> tx;

protected:
    void lateUpdate() override;
};

// An image with the size of the smallest screen.
class UITextureBorder : public Image {
    COMPONENT(UITextureBorder, Image)

protected:
    void lateUpdate() override;
};

}
