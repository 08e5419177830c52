#pragma once

#include "engine/animation/AnimationClip.h"
#include "engine/scene/Template.h"
#include "game/rules/DamageMessage.h"
#include "game/rules/Pawn.h"

namespace tess {

class ClipPlayer;
class ItemPropsScript;

// A strong door that moves by clips. It can be blocked, and shot to pieces.
class NewDoorScript : public Component {
    COMPONENT(NewDoorScript, Component)

public:
    enum State { closed, open, shaken, crashed, restored };

    // Clips and sounds of the first three states; some may be missing.
    List<Asset<AnimationClip>> clips;
    List<Asset<Template>> soundObjects;
    int health = 1000;                  // below 0 nothing harms it
    List<Ref<Object>> doorsToActive;    // inactive once the door is crashed
    Asset<Template> wreck;              // appears at spawnPoint when it is crashed
    Ref<Object> spawnPoint;

    void Activate(const Ref<Pawn>& user);
    void ChangeItemState(int state);
    void ApplyDamage(const Asset<DamageMessage>& hit);
    void SystemOpen();
    void SetBlock(bool blocked) { blocked_ = blocked; }    // a blocked door only rattles
    // On this client alone, and for good: nobody can use it then.
    void CloseAndBlock() { settleFor(closed); }
    void OpenAndBlock() { settleFor(open); }

protected:
    void created() override;
    void update() override;

private:
    void ask(int state) const;
    void settleFor(int state);
    void restore();
    void crash();

    Ref<ItemPropsScript> properties_;
    Ref<ClipPlayer> player_;
    int _health = 0;    // by the hits of this client's own shots
    bool blocked_ = false;
    float createdAt_ = 0;
};

}
