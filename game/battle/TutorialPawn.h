#pragma once

#include "engine/animation/ClipPlayer.h"
#include "engine/ui/Delegates.h"
#include "game/rules/Pawn.h"

namespace tess {

class ItemPropsScript;

// Somebody in the tutorial to shoot at or to catch.
class TutorialPawn : public Pawn {
    COMPONENT(TutorialPawn, Pawn)

public:
    int Team = 0;
    int health = 100;
    Delegates onKilled;
    static inline Ref<TutorialPawn> current;    // whose end is being told

    int getTeam() const override { return Team; }
    bool isOnGround() const override { return true; }
    void ApplyDamage(const Asset<DamageMessage>& hit);

protected:
    void disabled() override;
    virtual void fall();    // its health is gone

private:
    void tellEnd();
};

// A person in a locker. Blows on the door break it open.
class TutorialHidePlacePawn : public TutorialPawn {
    COMPONENT(TutorialHidePlacePawn, TutorialPawn)

public:
    Ref<ClipPlayer> animation;    // of the door: "open" and "close"
    void ChangeItemState(int state);

protected:
    void fall() override;
};

}
