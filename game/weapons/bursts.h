#pragma once

#include "engine/scene/Component.h"
#include "game/rules/DamageMessage.h"

// Effects that act once when they are created. Their maker sends them the owner.
namespace tess {

// Freezes all avatars around it except the thrower's.
class MagicFreezeScript : public Component {
    COMPONENT(MagicFreezeScript, Component)

public:
    float explosionRadius = 2, freezeTime = 3;    // metres, seconds
    void SetDamageParam(const Asset<DamageMessage>& source);

protected:
    void start() override;

private:
    int _killer = 0, _team = -1;
};

// Gives ammunition to its player.
class MagicBullets : public Component {
    COMPONENT(MagicBullets, Component)

public:
    int playerId = 0;                             // network id of the player's avatar
    List<int> bulletsToRestore = List<int>(4);    // by kind of ammunition
    void SetParameters(int player) { playerId = player; }

protected:
    void start() override;
};

// Creates a networked object for its player.
class MagicNetworkInst : public Component {
    COMPONENT(MagicNetworkInst, Component)

public:
    int playerId = 0;
    std::string resourceName;
    Vector3 pos{0}, shotPoint{0};    // place of the object, and the point that it looks at
    void SetParameters(int player) { playerId = player; }
    void SetParametersPos(Vector3 place) { pos = place; }
    void SetParametersPoint(Vector3 target) { shotPoint = target; }

protected:
    void start() override;
};

}
