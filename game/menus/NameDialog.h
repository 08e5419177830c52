#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/TextInput.h"

namespace tess {

// Asks for a name when the profile has none. The given name stands in the input, marked whole, so a press on the button is enough.
class NameDialog : public Component {
    COMPONENT(NameDialog, Component)

public:
    Ref<TextInput> nickname;
    Ref<Button> applyBtn;
    List<Ref<Label>> nickName;    // other labels that show the name

    void onApply();
    void UpdateName(const std::string& answer);    // answer of the server; "1;Name" after a success

protected:
    void enabled() override;
    void update() override;

private:
    bool isOnTop_ = false;    // the dialog lies above all others
};

// The shortest name that a player may have.
inline constexpr size_t shortestName = 3;

}
