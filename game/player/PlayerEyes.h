#pragma once

#include "engine/scene/Component.h"
#include "game/world/CubePhys.h"

namespace tess {

class PlayerScript;
class Texture;

// What the local player sees through his avatar: water, pain and flashes over the picture, and somebody else's way while he is
// dead. Only the own avatar has it.
class PlayerEyes : public Component {
    COMPONENT(PlayerEyes, Component)

public:
    struct Veil {
        Asset<Texture> texture;
        Color color;
    };
    std::vector<Veil> veils() const;    // lie over the picture, the first one at the back
    void blind(Vector3 flash);          // when he looks at it
    void watch();    // a frame of a dead avatar: he looks around, and Fire1 takes him to the next one alive
    void stopFollowing() { followed_ = catcher_ = {}; }
    void showCatcher(const Ref<PlayerScript>& zombie);    // once the avatar has fallen

protected:
    void created() override;
    void lateUpdate() override;

private:
    Ref<PlayerScript> FindTeamMateToFollow() const;
    bool isOut() const;
    void beginToFollow(Ref<PlayerScript> other);
    void follow(const PlayerScript& other);
    void hideBody();
    bool isUnderwater() const { return matter_ == CubePhys::water; }

    Ref<PlayerScript> avatar_, followed_, catcher_;
    float blindUntil_ = 0;               // game time
    CubePhys matter_ = CubePhys::air;    // that the eyes are in
    struct Air {
        bool fog = false;
        Color color;
        float density = 0;
    } air_;    // of the map
};

}
