#pragma once

#include "engine/base/List.h"
#include "engine/scene/Template.h"
#include "game/rules/GameTypeConfigObject.h"

namespace tess {

class WeaponParamsObj;

// What the infection is tuned with.
class HideConfigObject : public GameTypeConfigObject {
    RECORD(HideConfigObject, GameTypeConfigObject)

public:
    // Seconds
    float preRoundDelay = 10;    // until the first ones turn
    float RoundDelay = 180;
    int nextMapTime = 420;              // on one map; the server's number comes before it
    float nextTimeToCheckDaily = 5;     // between two looks for a round that doesn't end
    float deltaHudUpdate = 0.5f;

    // How panic grows and fades, in parts of all that one can bear a second
    float panicSpeed = 0.2f, panicSpeedIsHide = 0.1f, panicSpeedDown = 0.1f;

    int moneyforkillplayer = 25, moneyforkillzombie = 100;

    // What lies on the map in each round. A row with maxCount 0 is switched off.
    struct AmmoConfig {
        Asset<Template> ammoToSpawn;
        int maxCount = 1;
        static void describe(Describe<AmmoConfig>& row);
    };
    struct WeaponConfig {
        Asset<WeaponParamsObj> weaponToSpawn;
        int maxCount = 1;
        static void describe(Describe<WeaponConfig>& row);
    };
    List<AmmoConfig> ammoToSpawn;
    List<WeaponConfig> weaponsToSpawn;
    int GetRandomIDGun() const;    // −1: none of them

    // Of each round
    enum class StartTeam { Spectator = -1, Zombie = 0, People = 1 };
    struct Ivents {
        std::string desc;
        int countPeople = 0;    // living people that it needs
        int chancIvent = 0;     // out of 100
        int mulHPZombie = 1, mulHPPeople = 1;
        bool takeAwayAmmo = true;    // shots cost rounds
        bool canRespawn = true;      // the dead come back as zombies
        StartTeam enterStartTeam = StartTeam::Spectator;    // of who comes in the middle
        static void describe(Describe<Ivents>& event);
    };
    List<Ivents> events;
    Asset<WeaponParamsObj> SuperWeapon;    // of the one who stands against all others
};
EnumNames enumNames(HideConfigObject::StartTeam);

}
