#pragma once

#include "engine/scene/Component.h"
#include "game/rules/DamageMessage.h"

// Things that do all they do when they appear. Whoever makes one tells it whose it is.
namespace tess {

// Freezes everybody around it but the one who threw it.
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

// Gives its player ammunition.
class MagicBullets : public Component {
    COMPONENT(MagicBullets, Component)

public:
    int playerId = 0;    // network id of his avatar
    List<int> bulletsToRestore = List<int>(4);    // by kind
    void SetParameters(int player) { playerId = player; }

protected:
    void start() override;
};

// Makes a networked object for its player.
class MagicNetworkInst : public Component {
    COMPONENT(MagicNetworkInst, Component)

public:
    int playerId = 0;
    std::string resourceName;
    Vector3 pos{0}, shotPoint{0};    // where it stands, and what it looks at
    void SetParameters(int player) { playerId = player; }
    void SetParametersPos(Vector3 place) { pos = place; }
    void SetParametersPoint(Vector3 target) { shotPoint = target; }

protected:
    void start() override;
};

}
