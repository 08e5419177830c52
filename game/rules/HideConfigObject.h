#pragma once

#include "engine/base/List.h"
#include "engine/scene/Template.h"
#include "game/rules/GameTypeConfigObject.h"

namespace tess {

class WeaponParamsObj;

// The settings of the infection.
class HideConfigObject : public GameTypeConfigObject {
    RECORD(HideConfigObject, GameTypeConfigObject)

public:
    // Times in seconds
    float preRoundDelay = 10;    // from the start of a round until the first zombies turn
    float RoundDelay = 180;
    int nextMapTime = 420;             // time on one map; a number from the server has priority
    float nextTimeToCheckDaily = 5;    // between two checks whether a finished round wasn't ended
    float deltaHudUpdate = 0.5f;

    // Growth and decay of panic per second, as shares of the most that a human can bear
    float panicSpeed = 0.2f, panicSpeedIsHide = 0.1f, panicSpeedDown = 0.1f;

    int moneyforkillplayer = 25, moneyforkillzombie = 100;

    // Things that lie on the map in each round. A row with maxCount 0 is switched off.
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
    int GetRandomIDGun() const;    // −1: none of the guns

    // Events of rounds
    enum class StartTeam { Spectator = -1, Zombie = 0, People = 1 };
    struct Ivents {
        std::string desc;
        int countPeople = 0;    // living humans that the event needs
        int chancIvent = 0;     // chance in percent
        int mulHPZombie = 1, mulHPPeople = 1;
        bool takeAwayAmmo = true;                           // shots use up rounds
        bool canRespawn = true;                             // dead humans come back as zombies
        StartTeam enterStartTeam = StartTeam::Spectator;    // team of players who enter during the round
        static void describe(Describe<Ivents>& event);
    };
    List<Ivents> events;
    Asset<WeaponParamsObj> SuperWeapon;    // weapon of a human who fights alone against all others
};
EnumNames enumNames(HideConfigObject::StartTeam);

}
