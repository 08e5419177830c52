#pragma once

#include "engine/scene/Object.h"

namespace tess {

class PlatformMobile;

// Lets the player choose how to sign in. Shown when no way is saved, or the saved one has failed.
class LoginMenu : public Component {
    COMPONENT(LoginMenu, Component)

public:
    Ref<Object> vk, google;    // buttons; hidden on devices without these services
    Ref<Object> failed;        // shown after a sign-in has failed

    void onLoginVkClick();
    void onLoginGoogleClick();
    void onLoginGuestClick();

protected:
    void enabled() override;

private:
    using Way = void (PlatformMobile::*)(const Ref<Object>& target, Name message);
    void begin(Way way);
};

}
