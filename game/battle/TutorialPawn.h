#pragma once

#include "engine/animation/ClipPlayer.h"
#include "engine/ui/Delegates.h"
#include "game/rules/Pawn.h"

namespace tess {

class ItemPropsScript;

// A figure in the tutorial that the player shoots or catches.
class TutorialPawn : public Pawn {
    COMPONENT(TutorialPawn, Pawn)

public:
    int Team = 0;
    int health = 100;
    Delegates onKilled;
    static inline Ref<TutorialPawn> current;    // the pawn whose end is being reported

    int getTeam() const override { return Team; }
    bool isOnGround() const override { return true; }
    void ApplyDamage(const Asset<DamageMessage>& hit);

protected:
    void disabled() override;
    virtual void fall();    // called when its health is used up

private:
    void tellEnd();
};

// A human in a locker. Blows break the door open.
class TutorialHidePlacePawn : public TutorialPawn {
    COMPONENT(TutorialHidePlacePawn, TutorialPawn)

public:
    Ref<ClipPlayer> animation;    // of the door: "open" and "close"
    void ChangeItemState(int state);

protected:
    void fall() override;
};

}
