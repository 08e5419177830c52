#pragma once

#include "engine/scene/Object.h"

namespace tess {

class PlatformMobile;

// Offers the ways to sign in when none is remembered, or the remembered one has failed.
class LoginMenu : public Component {
    COMPONENT(LoginMenu, Component)

public:
    Ref<Object> vk, google;    // buttons, where there are such services
    Ref<Object> failed;        // shown when the player comes back from a way that he chose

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
