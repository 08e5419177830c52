#pragma once

#include "engine/base/Allowance.h"
#include "engine/scene/Component.h"
#include "game/net/NetworkObjectScript.h"

namespace tess {

class AudioSource;
class PlayerScript;

struct FlagStateStruct {
    int team = 0;
    FlagState state = FlagState::onBase;
    int playerCaptured = 0;    // network id of the avatar in the last change; the carrier while the flag is captured
    float droppedTime = 0;
};

// The flag of a team. A client asks for a change when its avatar touches the flag, and the master confirms the change on all
// clients. The visible flag follows its carrier, so it stays behind when he dies or leaves.
class FlagScript : public Component {
    COMPONENT(FlagScript, Component)

public:
    int team = 0;
    Ref<Object> flag;               // the part that is carried
    Ref<Object> flagBase;           // the flag's place at home
    Ref<Object> flagTouchGO;        // zone in which a dropped flag can be picked up
    Ref<AudioSource> signal;        // sounds when the flag is taken, dropped or returned
    float dropTimeToReturn = 20;    // seconds until a dropped flag returns home
    FlagStateStruct flagState;

    void AskFlagState(int team, int state, int playerId);    // for an avatar that touches a flag
    void ChangeFlagState(int team, int state, int playerId);
    // Puts the flag where it lies. A late joiner is told how many seconds it has lain there.
    void PlaceFlag(int team, Vector3 place, float lain, bool isForAll);
    void MyOnCollisionEnter(Collider& other);
    // A changed master could give flags and points to anybody, so all clients look where that avatar is.
    bool mayTake(int player) const;
    bool mayReturn(int player) const;    // 0: the flag has lain for too long
    bool mayDrop();
    bool takeHomecoming(int player, int side);    // true once for each time that the flag was brought to this side's base
    bool waitsForMaster() const;
    Ref<PlayerScript> carrier() const;    // null when the flag isn't carried, or its carrier has disconnected

protected:
    void start() override;
    void update() override;
    void lateUpdate() override;
    void triggerStayed(Collider& other) override;

private:
    void ask(FlagState state, const PlayerScript& avatar);
    void refuse();    // tells the player why he can't take the flag
    bool isBroughtHome(const PlayerScript& avatar) const;
    bool isAroundHome(const PlayerScript& avatar) const;
    bool hasFallen() const;
    bool isLeftBehind() const;
    bool hasLainLong() const;
    void watch() const;
    void put(Vector3 place, Quaternion rotation);

    float nextAsk_ = 0, nextRefusal_ = 0;
    float broughtAt_ = -60;              // when the player last asked to bring the flag home
    Vector3 fell_ = Vector3(0);          // place where the flag was dropped
    Vector3 believedAt_ = Vector3(0);    // the carrier's last place before an impossible jump
    int broughtBy_ = 0;
    Allowance drops_{1.0 / 60, 2};    // by the master, of a flag whose carrier lives
    int unanswered_ = 0;              // requests since the last change that the master should have granted
};

// The zone in which a dropped flag can be picked up.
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
