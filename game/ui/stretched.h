#pragma once

#include "engine/ui/Image.h"

// Pictures that extend beyond their frame on screens wider or higher than the reference size.
namespace tess {

class DownScale : public Component {
    COMPONENT(DownScale, Component)

public:
    Ref<Image> tx;

protected:
    void lateUpdate() override;
};

// An image that covers at least the smallest supported screen.
class UITextureBorder : public Image {
    COMPONENT(UITextureBorder, Image)

protected:
    void lateUpdate() override;
};

}
