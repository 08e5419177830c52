#pragma once

#include "engine/scene/Object.h"

#include <string>

namespace tess {

// What a platform knows of the player and can do for him. The one that runs is in Tess::SN.
class IPlatform : public Component {
    COMPONENT(IPlatform, Component)

public:
    virtual std::string playerUID() const { return {}; }
    virtual std::string platformName() const { return {}; }
    virtual int platformType() const { return 1; }
    virtual int sex() const { return 0; }
    virtual int age() const { return 0; }
    virtual std::string sessionKey() const { return {}; }
    virtual std::string secret() const { return {}; }
    virtual std::string refSite() const { return {}; }
    virtual std::string locale() const { return "en_US"; }

    virtual void InitPayments() {}
    virtual void TakeScreenshot() {}
    virtual void ShowAppHomepage() {}
    // The player's friends who play, as the message `method` to the target.
    virtual void FillFriendsRating(Object& target, Name method) { target.send(method, std::vector<Value>()); }

protected:
    void created() override;
    void destroyed() override;
};

}
