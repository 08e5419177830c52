#pragma once

#include "engine/net/ViewStream.h"
#include "engine/scene/Template.h"
#include "game/ai/monsters/monsterRules.h"
#include "game/referee/Hazard.h"
#include "game/rules/Pawn.h"

namespace tess {

class Animator;
class AudioClip;
class AudioSource;
class Collider;
class NavigationAgent;

// Hunts the avatars of players and bots. A monster belongs to the room: the master's client moves it and decides for it, so
// the next master goes on where the last one stopped. All other clients have copies, which follow its stream and its calls.
class MonsterScript : public Pawn, public Streamed, public Hazard {
    COMPONENT(MonsterScript, Pawn)

public:
    // Its kind
    int monsterNum = 0;    // its row in the table of kinds
    int pointsForKillMe = 10;
    int maxHealth = 20;
    float headshotMul = 4, bodyMul = 0.2f;
    float runSpeed = 5, slowMoSpeed = 3, jumpSpeed = 10;    // metres a second; slower after a hit
    float viewAngle = 60, angryDist = 50;                   // sight of a monster that isn't angry
    float distToHit = 1.5f, hitDeltaTime = 1, hitDamage = 10;
    Vector2 roarDeltaTime{4, 9};    // seconds between two roars
    Asset<AudioClip> roarSound, attackSound, deadSound, BossStepSount;
    Asset<Template> ragdoll, looseHand;    // its body
    Ref<Object> weaponGO;

    // Its state
    int health = 20;
    bool isAngry = true;               // hunts the nearest avatar without seeing it
    int createdFromRespawnNum = -1;    // the place of the map that it came from
    int placeOfBirth() const override { return createdFromRespawnNum; }
    void SetRespawnNum(int place) { createdFromRespawnNum = place; }
    void SetAngry(bool on) { isAngry = on; }
    enum Behaviour { idle, chase, melee, jump, shoot };
    int monsterBhv = idle;

    bool isOnGround() const override;    // knocked down
    Harm harm() const override;
    void ApplyDamage(const Asset<DamageMessage>& hit);
    void Freeze(const Asset<FreezeStruct>& freeze);

    void stream(ViewStream& stream, const CallInfo& info) override;

protected:
    void created() override;
    void start() override;
    void update() override;

    // Overridden by each kind of monster
    virtual void MonsterStart();
    virtual void UpdateMonsterAttack();
    virtual void Think() {}    // two or three times a second
    virtual void RealHit();
    virtual bool isPrey(const Pawn& avatar) const;

    void search();
    void pursue();
    bool standsBefore(const Pawn& prey) const;
    float reach() const;
    float harmlessFor() const;    // seconds
    void appear(Vector3 place);
    void comeFromElsewhere();
    static bool hasOwnPlaces();    // the map has places for monsters alone
    Vector3 nextPlace() const;
    void strike();
    void CreateHit();    // begins an attack that everybody sees coming; AE_Attack in its clip is the moment that counts
    virtual void AE_Attack();
    void face(Vector3 point);
    void halt();
    float distanceTo(const Pawn& other) const;
    bool hasPrey() const { return targetPlayer && targetPlayer->presence() == Presence::living; }
    Asset<DamageMessage> hitOf(float damage) const;    // without damage on copies
    int id() const;                                    // as a killer
    void sound(const Asset<AudioClip>& clip, float pitch = 1);

    enum Attacking { calm = 0, hitting = 1, leaping = 2, landed = 3, shooting = 99 };
    int isHitting = calm;
    Ref<Pawn> targetPlayer;
    float lastHitTime = -10, nextMoveTime = 0, nextRoarTime = 0, nextThink = 0;    // on the clock of gameTime()
    Ref<NavigationAgent> agent;
    Ref<Animator> anim;

private:
    void roar();
    void follow();
    void pushDoors();
    void AE_BossStep();
    void AE_Ground() { isHitting = landed; }
    void AE_StandUp() {}

    void watchMaster();
    void stagger();
    void Die(int killer, int16_t weaponType);
    void rise();
    void reward(int killer, int points, const CallInfo& info);
    void leaveBody(int killer, int weaponType);
    void loseHand(Object& corpse, const char* arm);
    void show(bool on);
    void knockDown();
    void GetUp();
    void GetUpEnd();
    float lateness() const;
    void UnFreeze();
    void Respawn();

    void _SendMyParams(const CallInfo& info);
    void _HereAreMyParams(int place, int healthNow, int healthMost, int, int, int, const CallInfo& info);
    void _ApplyDamage(int16_t damage, int killer, int team, int16_t weaponType, int area, const CallInfo& info);
    void _Die(int killer, int points, int weaponType, const CallInfo& info);
    void _CreateHit(const CallInfo& info);
    void _Freeze(float seconds, const CallInfo& info);
    void _UnFreeze(const CallInfo& info);
    void _respawn(const CallInfo& info);
    void _wall(bool on, const CallInfo& info);
    void _BossStep(const CallInfo& info);

    std::vector<Ref<Pawn>> targetsGO;
    float lastSearchTargetListTime = -10, lastSearchTargetTime = -10;
    float slowMoSpeedDelay = 0, nextRayTime = 0;
    Vector3 cameTo_{0};    // the last place that it has reached on its way, and the time
    float cameAt_ = 0;
    bool isStranded_ = false;    // it stands before its prey, and no way leads closer
    bool freezed = false;
    float newsAt_ = 0;         // when the last record came
    float jumpedAt_ = -100;    // when it has last appeared somewhere
    float diedAt_ = 0;
    bool isHeldUp_ = false;    // a door stops it
    bool hasRisen_ = false;    // once, since its master didn't know of its death
    Ref<Collider> collider;
    Ref<AudioSource> voice_;

    float _localDamage = 0;    // damage by this client's avatar
    int lastLeft_ = 0;         // health after the last hit
    int suffered_ = 0;         // damage since its birth, or since the room has this master
    Ref<NetworkPlayer> master_;
    monsters::HitArea lastArea_ = monsters::HitArea::anywhere;

    // Of a copy: the streamed pose, and the velocity that it extrapolates.
    Vector3 correctPlayerPos{0}, lastPlace_{0}, pace_{0};
    Quaternion correctPlayerRot = noRotation;
    float shownSpeed_ = 0;
    bool hasNews_ = false;
};

// The ordinary zombie, without special attacks.
class ZombieScript : public MonsterScript {
    COMPONENT(ZombieScript, MonsterScript)
};

}
