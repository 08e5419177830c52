#pragma once

#include "engine/scene/Component.h"

#include <string>

namespace tess {

// Shows a text of the player's language on the widget beside it, or a sprite named by one, and follows the language.
class TesLocalize : public Component {
    COMPONENT(TesLocalize, Component)

public:
    std::string key;    // the label's first text where none is given

    void setValue(const std::string& text);
    void OnLocalize();

protected:
    void enabled() override;
    void start() override;

private:
    bool hasStarted_ = false;
};

}
