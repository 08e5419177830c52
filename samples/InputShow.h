#pragma once

#include "engine/input/TouchController.h"

#include <deque>

namespace tess::samples {

// Draws what the devices do: keys, axes, events, fingers, the stick and the drag that turns the camera.
class InputShow : public Component {
    COMPONENT(InputShow, Component)

public:
    Ref<TouchController> controls;
    Ref<Object> camera;

protected:
    void created() override;
    void update() override;
    void gui() override;

private:
    void drawTouches() const;
    void drawState();

    std::deque<std::string> log_;
    std::shared_ptr<const input::ScreenKeyboard> keyboard_;
    std::string typed_;
};

}
