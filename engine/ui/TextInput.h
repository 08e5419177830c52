#pragma once

#include "engine/input/Key.h"
#include "engine/ui/Control.h"
#include "engine/ui/Delegates.h"

#include <memory>

namespace tess {

namespace input {
class ScreenKeyboard;
}
class Label;
class Sprite;

enum class Validation : uint8_t { none };
inline EnumNames enumNames(Validation) { return {{"none", 0}}; }

// A line that the player types. It has the focus while its object is selected; Return submits.
class TextInput : public Control {
    COMPONENT(TextInput, Control)

public:
    static TextInput& standIn();
    static Ref<TextInput> current;    // the one of the running handler

    const std::string& value() const { return value_; }
    void setValue(std::string value);
    bool hasFocus() const;
    void setFocus(bool focus);
    static void clearSelection();    // no input has the focus

    Ref<Label> label;           // shows the text
    std::string defaultText;    // shown while there is no other
    int limit = 0;              // of characters; 0: none
    bool followsEnd = false;    // shows the end of a long text also without the focus
    bool marksOld = false;      // the press that gives the focus marks the whole text, so the next letter replaces it
    Validation validation = Validation::none;
    Delegates onChange, onSubmit;

    // Of the text that the next key replaces, in bytes; the same twice where the caret stands.
    size_t from() const { return std::min(anchor_, caret_); }
    size_t to() const { return std::max(anchor_, caret_); }

protected:
    void created() override;
    void disabled() override;
    void press(bool down) override;
    bool isChosen() const override { return hasFocus(); }

private:
    void select(bool on);
    Routine typeOnScreen();    // with the keyboard of a phone, as long as the input has the focus
    void closeKeyboard();
    void write(const std::string& text);
    void takeKey(Key key);
    void drag();
    void selectAll();
    void replace(std::string_view text);    // the marked part
    void moveTo(size_t caret, bool marks);
    size_t next(size_t byte, int step) const;
    size_t pointerPlace() const;
    void show();

    std::string value_;
    size_t anchor_ = 0, caret_ = 0;
    bool isNew_ = false;    // no press has come since the input has the focus
    size_t first_ = 0;      // the text is shown from here on, when it is longer than the label
    std::shared_ptr<const input::ScreenKeyboard> keyboard_;    // while the player types with one
    Ref<Sprite> mark_;                                         // the caret, or the marked part
};

}
