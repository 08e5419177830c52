#pragma once

#include "engine/scene/Component.h"

#include <string>

namespace tess {

class TextInput;

// Translates the widget of its object, and follows changes of the language. The key names a text or, for images, a sprite.
// Without a key, the widget's own text is the key if the language has a text for it.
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
    std::string shown_;    // the translation that is shown
};

}
