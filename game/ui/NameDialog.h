#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/TextInput.h"

namespace tess {

// Asks for a name when the profile has none.
class NameDialog : public Component {
    COMPONENT(NameDialog, Component)

public:
    Ref<TextInput> nickname;
    Ref<Button> applyBtn;

    void onApply();
    void UpdateName(const std::string& answer);    // the server's: "1;Name" when it is taken over

protected:
    void enabled() override;
    void update() override;
};

// The shortest name that a player may have.
inline constexpr size_t shortestName = 3;

}
