#pragma once

#include "engine/graphics/View.h"
#include "engine/physics/Physics.h"
#include "game/weapons/Mind.h"

namespace tess {

class Pawn;
class PlayerScript;
struct RayHit;

// The mind of the local player: reads keys and fingers, and helps fingers to aim.
class LocalMind : public Mind {
    COMPONENT(LocalMind, Mind)

public:
    void think(Controls& controls) override;

protected:
    void created() override;

private:
    void look(Controls& controls);
    void walk(Controls& controls);
    void explainTrigger(bool isPulled, bool sprints);
    void chooseSlot(int first);    // by the keys of the quick inventory, from this slot on
    void chooseWeapon();
    void use();
    struct Use {
        Ref<Object> of{};
        Name message{};
        Value value{};
    };
    Use useInView() const;
    const char* nameOf(const Use& use) const;    // in English
    Ref<Object> vehicleIn(const Ray& look, const std::optional<RayHit>& seen) const;

    bool helpsAim() const;
    float reachOfHelp() const;
    static std::vector<Ref<Pawn>> targets();
    void autoAim(Controls& controls) const;
    void autoFire(Controls& controls) const;

    Ref<PlayerScript> avatar_;
    bool aimsByMouse_ = true;
    bool wantedSprint_ = false;    // in the last frame
    int lastWeapon_ = -1;          // in the last frame
    bool waitsForRelease_ = false;
    float pulledSince_ = 0, nextHint_ = 0;    // times of the trigger's explanation
};

}
