#pragma once

#include "engine/scene/Component.h"
#include "game/net/NetworkObjectScript.h"

namespace tess {

class AudioSource;
class PlayerScript;

struct FlagStateStruct {
    int team = 0;
    FlagState state = FlagState::onBase;
    int playerCaptured = 0;    // network id of the avatar in the last change; the carrier while it is captured
    float droppedTime = 0;
};

// The flag of a team. Each client asks for what its own avatar's touch does, the master grants it, and ChangeFlagState() comes
// from his hub to everybody. What one sees of a flag follows its carrier, so it stays behind when the carrier dies or leaves.
class FlagScript : public Component {
    COMPONENT(FlagScript, Component)

public:
    int team = 0;
    Ref<Object> flag;               // what is carried around
    Ref<Object> flagBase;           // where it stands at home
    Ref<Object> flagTouchGO;        // the zone in which a dropped flag is picked up
    Ref<AudioSource> signal;        // sounds whenever the flag leaves, falls or comes home
    float dropTimeToReturn = 20;    // seconds
    FlagStateStruct flagState;

    void AskFlagState(int team, int state, int playerId);    // to the master
    void ChangeFlagState(int team, int state, int playerId);
    void PlaceFlag(int team, Vector3 place);    // where it lies, for a guest who hasn't seen it fall
    void MyOnCollisionEnter(Collider& other);
    Ref<PlayerScript> carrier() const;    // none when nobody carries it, or its carrier is gone

protected:
    void start() override;
    void update() override;
    void lateUpdate() override;
    void triggerStayed(Collider& other) override;

private:
    void ask(FlagState state, const PlayerScript& avatar);
    void refuse();    // says why its visitor doesn't get it
    void bringHome(const PlayerScript& avatar) const;
    void watch() const;
    void put(Vector3 place, Quaternion rotation);

    float nextAsk_ = 0, nextRefusal_ = 0;
};

// Where a dropped flag can be picked up.
class FlagTouchScript : public Component {
    COMPONENT(FlagTouchScript, Component)

public:
    Ref<FlagScript> fs;

protected:
    void start() override { fs = object().getInParents<FlagScript>(); }
    void triggerStayed(Collider& other) override {
        if (fs) fs->MyOnCollisionEnter(other);
    }
};

}
