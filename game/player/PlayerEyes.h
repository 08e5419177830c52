#pragma once

#include "engine/scene/Component.h"
#include "game/world/CubePhys.h"

#include <optional>

namespace tess {

class PlayerScript;
class Texture;

// The local player's view through his own avatar: veils of water, pain and flashes over the picture, and after his death the
// view of another avatar. Only the own avatar has this component.
class PlayerEyes : public Component {
    COMPONENT(PlayerEyes, Component)

public:
    struct Veil {
        Asset<Texture> texture;
        Color color;
    };
    std::vector<Veil> veils() const;    // layers over the picture, the first one at the back
    void blind(Vector3 flash);          // only if the flash is in view
    void watch();    // runs a frame of a dead avatar: the player looks around, and Fire1 leads to the next living avatar
    void stopFollowing();
    void showCatcher(const Ref<PlayerScript>& zombie);    // followed once the own avatar has fallen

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
    std::optional<Vector3> fallen_;      // where the dead avatar lay before it followed others
    float blindUntil_ = 0;               // game time
    CubePhys matter_ = CubePhys::air;    // around the eyes
    struct Air {
        bool fog = false;
        Color color;
        float density = 0;
    } air_;    // fog of the map without water
};

}
