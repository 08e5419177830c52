#pragma once

#include "engine/scene/Component.h"

#include <string>

namespace tess {

class TextInput;

// Shows a text of the player's language on the widget beside it, or a sprite named by one, and follows the language. Without
// a key it translates what the widget shows, where the language has a text for that.
class TesLocalize : public Component {
    COMPONENT(TesLocalize, Component)

public:
    std::string key;

    void setValue(const std::string& text);
    void OnLocalize();

protected:
    void enabled() override;
    void start() override;

private:
    Ref<TextInput> input() const;
    std::string text() const;

    bool hasStarted_ = false;
    bool translates_ = false;
    std::string shown_;    // the translation
};

}
