/*
 * Declares a control that runs its onClick delegates when clicked and keeps its normal picture in
 * the Sprite beside it.
 */
#pragma once

#include "engine/ui/Control.h"
#include "engine/ui/Delegates.h"

namespace tess {

class Button : public Control {
    COMPONENT(Button, Control)

public:
    // Each call empties its onClick, so handlers don't pile up there.
    static Button& standIn();
    static Ref<Button> current;    // the one of the running handler

    Delegates onClick;

    Name normalSprite() const;
    void setNormalSprite(Name sprite);

protected:
    void start() override { onClick.check(*this); }

private:
    void click();
};

}
