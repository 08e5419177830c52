#pragma once

#include "engine/ui/Toggle.h"
#include "engine/ui/Widget.h"

namespace tess {

// Enlarges a widget a little under the pointer and while it is pressed.
class HoverScale : public Component {
    COMPONENT(HoverScale, Component)

public:
    Ref<Object> tweenTarget;    // if not set, the object itself
    Vector3 hover{1.1f}, pressed{1.05f};
    float duration = 0.2f;    // seconds

protected:
    void created() override;
    void disabled() override;
    virtual bool staysLarge() const { return false; }    // true when it stays large without the pointer
    virtual void takeHover(bool over);
    void showHover(bool over);
    void scaleTo(Vector3 factor);

private:
    void press(bool down);
    Vector3 mScale{1};
};

// The object stays large while the pointer is on it or on a sibling.
class UIGroupScale : public HoverScale {
    COMPONENT(UIGroupScale, HoverScale)

public:
    Ref<Widget> groupCollider;    // if set, siblings don't count

protected:
    void takeHover(bool over) override;
    void update() override;

private:
    bool isInGroup(const Ref<Object>& hovered) const;
    bool misOver = false;
};

// The object stays large while its toggle is on.
class UIToggleScale : public HoverScale {
    COMPONENT(UIToggleScale, HoverScale)

protected:
    void created() override;
    bool staysLarge() const override;

private:
    void OnToggle();
};

}
