#pragma once

#include "engine/net/ViewStream.h"
#include "game/player/Slot.h"
#include "game/player/movement.h"
#include "game/rules/RoundRecord.h"
#include "game/weapons/ArmedPawn.h"
#include "game/weapons/attacks.h"

namespace tess {

class AudioClip;
class AudioSource;
class DressScript;
class NetworkObjectScript;
class NetworkPlayer;
class PlayerEyes;
class Renderer;

// The avatar of a player or a bot. The same class runs the own one and the copies of all others: each client moves what it
// runs and tells the rest. ArmedPawn has its weapons, PlayerEyes what its player sees, and its Mind decides what it does.
class PlayerScript : public ArmedPawn, public RoundRecord, public Streamed {
    COMPONENT(PlayerScript, ArmedPawn)

public:
    PlayerScript();
    ~PlayerScript() override;

    // Whose it is. A bot has a player of its own, who is nobody's client.
    Ref<NetworkPlayer> player() const override;
    Ref<PlayerEyes> eyes;    // of the own avatar
    std::string uid, playerName;
    int level = 0;
    int getTeam() const override { return team; }
    Presence presence() const override;
    void tell(PlayerInfo& row) override;
    static Ref<PlayerScript> FromId(int id);
    static Ref<PlayerScript> OfPlayer(const Ref<NetworkPlayer>& player);

    // Set-up
    Asset<PlayerConfig> zombieConfig;
    bool isZombie() const override;    // people can be in team 0, too
    Ref<NetworkObjectScript> NO;
    void Init();
    void SetConfig(int team, bool resp);    // what follows from the team; resp: with a new quick inventory
    int SetMaxHealth() const;               // without the cards' share
    void SetIcoTeam();
    void SynchronizeCharacterConfig(int character);
    void ConvertCardsToValue();
    List<Slot> slots;                               // what its cards can do
    List<const CardsParamObj::Effects*> effects;    // that cards have on it now
    void RestartSkills();                           // all are ready again
    void AddPlayerBonuses() {}
    void ShowMyTeam() {}
    void RestoreInventory();
    bool canRestoreInventory = true;

    // What the others know of it, as properties of its player
    std::string playerClothes;    // "5;-1;7": by place
    int person = 0;               // decides the colours of plain clothes
    void SynhronizePlayer();
    void ReadSynhronizePlayer(const Table& changes);    // an empty one: all of them
    void RefreshStats();
    void RefreshStatsBot();

    // Team and boss flags
    bool super = false, invulnerable = false;
    void SetTeam(int team, bool resp);
    void SendSetTeam(int team, bool respawn, bool alphaZombie, bool sourceTeamToo, bool super);
    void ImRiconnectingSayMyTeam();
    void ChangeBossFlags(bool invulnerable, bool super);
    void SendChangeBossFlags(bool invulnerable, bool super);
    void ApplySuperMaterial();
    void ShowName(bool show);

    // Its state, four times a second
    void stream(ViewStream& stream, const CallInfo& info) override;
    float lastUpdateTime = 0;
    Vector3 correctPlayerPos{-10000, -10000, 0};
    Quaternion correctPlayerRot = noRotation;
    bool showPanic = false;

    // Movement
    bool onlyMove = false;    // neither uses nor fires anything
    Vector3 moveDir{0};       // velocity in its own frame
    float walkSpeed = 2, runSpeed = 5, sprintSpeed = 10, jumpSpeed = 6;
    float saveFallVelocity = 10, fallDamage = 10;
    float stepDeltaTime = 0.3f;
    CubePhys typePhys = CubePhys::air, currentTypePhysFloor = CubePhys::air;    // what its body is in, and its feet
    float getHeight() const { return controls.down ? config().heightCrounch : config().height; }
    bool crouches() const { return controls.down; }
    void crouch(bool down) { controls.down = down; }
    bool canSprint() const;    // neither slowed nor with a heavy gun
    void SetSlowMove();
    float GetSlowMoveDelay() const { return slowMoveDelay; }
    bool ShowFreeze() const { return freezed; }
    void Freeze(const Asset<FreezeStruct>& freeze);
    void UnFreeze();
    void Teleport(Vector3 position);
    void Ghetto();    // out of sight: nobody knows where it is
    bool HasNoObstacle(Vector3 direction) const;
    void StepSound();

    // Look
    float minimumY = -90, maximumY = 90;
    void SetView(bool isThirdPerson);
    int wearer() const override;
    void ApplyFlash(Vector3 position);
    Ref<Object> leftHandTransform() const;
    void ToggleHud(bool on);
    bool takesInput() const { return !dead && !paused && nextControl <= gameTime(); }

    // Those who only watch
    bool onlooker = false, interSpectator = true;
    void Spectator(bool escaped);
    void LukeExit();

    // Body
    Ref<Renderer> skin;
    Ref<Object> bones;          // what hits meet
    Ref<Object> textGO;         // name plate
    Ref<Renderer> rankPlane;    // and the badge of its rank on it
    void onAssetsLoaded(int pack);
    Asset<Template> ragdoll;
    void PlayerDressSkin(int skin, const std::string& clothes, bool always);
    void BecomeDead();

    // Chat
    void ChatPlayerMessage(const std::string& message, bool toTeam);
    void ChatMessage(const std::string& message);
    void ChatTeamMessage(const std::string& message, int team);

    // Damage, death and the next life
    int points = 0;
    float painAlpha = 0, invulnerabilityTime = 0, nextRespawnTime = 0, deadTime = 0;
    Vector3 deadAlphaPos{0};
    void ApplyDamage(const Asset<DamageMessage>& hit);
    void DamageOther(Pawn& victim) override;    // its player sees that he has hit
    void GiveDamagem(int damage);
    bool givePoint(int team);    // for its last death, once and to the killer's team
    void YouKilledPlayerFull(int killer, int victim, int16_t weaponType, int points, bool headshot);
    void YouKilledMonster(const Ref<Pawn>& monster, int points);
    void Die(int killer, int points, bool headshot, int16_t weaponType, int16_t damage);
    void RestoreHealth();
    void clearPoison();    // that its cards have put around it
    void AddInvulnerabilityTime();
    void Respawn();
    void SurvivalRespawn(Vector3 position);
    void Spawn();

protected:
    void created() override;
    void start() override;
    void update() override;
    void lateUpdate() override;
    void destroyed() override;
    void touched(Collider& other) override;

private:
    void startOwn();
    void showToOthers();
    void startBot();    // that this client runs
    void startCopy();
    void takeProfile();

    // Calls from other clients
    void _RefreshStatsBot(const CallInfo&) { RefreshStats(); }
    void _SendSetTeam(int team, bool respawn, bool alphaZombie, bool super, const CallInfo& info);
    void _SetMySourceTeam(int team, const CallInfo&) { SourceTeam = team; }
    void _ImRiconnectingSayMyTeam(int16_t team, const CallInfo& info);
    void _SendChangeBossFlags(bool invulnerable, bool super, const CallInfo& info);
    void _RcvInput(int code, const CallInfo& info);
    void _Teleport(Vector3 position, const CallInfo& info);
    void _Freeze(float seconds, const CallInfo& info);
    void _UnFreeze(const CallInfo& info);
    void _ApplyFlash(Vector3 position, const CallInfo& info);
    void _spectatorActive(bool escaped, const CallInfo& info);
    void _ApplyDamage(int16_t damage, int killer, int16_t weaponType, int16_t from, int16_t at, int16_t height,
                      const CallInfo& info);
    void _Die(int killer, int points, bool headshot, int16_t weaponType, int16_t damage, const CallInfo& info);
    void _Respawn(Vector3 position, const CallInfo& info);
    void _RestoreInventory(bool renew, const CallInfo& info);
    void _SendHealth(int health, const CallInfo& info);
    void _GiveDamageRPC(int16_t damage, const CallInfo& info);
    void _ChatMessage(const std::string& message, const CallInfo& info);
    void _ChatTeamMessage(const std::string& message, int team, const CallInfo& info);

    // Properties
    Table ownProperties() const;
    void tellProperties(const Table& news);
    void restoreProperties(const Table& stored);

    // A frame
    void LocalUpdate();
    void tellInput();
    void PlayerReact();
    void DeadUpdate();
    void followStream();
    void extrapolate(CubePhys floor);
    void regenerate();
    void updateFieldOfView();
    void animate(CubePhys floor);

    // Movement
    void move();
    void PhyUpdate();
    void tryJump();
    void footsteps(bool walks);
    void setStance(float height);
    CubePhys cubeAt(float height) const;
    CubePhys floorType() const { return grounded ? CubePhys::solid : cubeAt(-0.5f); }
    movement::Speeds speeds() const;
    float gravity() const;
    void hitByWorld(int damage, int16_t cause);
    void AEStopJump();
    void AE_Up();

    // Look
    void look();
    void turnNameplate();
    void showRank();

    // Damage
    int16_t damageOf(const Attack& attack, const Ref<PlayerScript>& killer, bool headshot) const;
    void stagger(int damage);
    void suffer(const Attack& attack, int16_t taken, bool headshot);
    void endOwnLife(const Ref<PlayerScript>& killer, bool wasArmed);
    bool isSparedBy(const PlayerScript& killer) const;
    bool isNewborn() const;                                             // the battle lets nobody hurt it yet
    bool isProtected() const { return invulnerable || isNewborn(); }    // as far as this client knows
    bool isOnHead(float height) const;
    void useLastChance();
    void playToItself(const Asset<AudioClip>& sound);
    bool passesVote(const CallInfo& info);
    void endInvulnerability();
    void leaveCorpse(const PlayerScript* killer, bool headshot);
    float revivalTime() const;
    std::set<int> hurtBy_;           // network ids of the avatars that have hit it in this life
    std::optional<int> pointFor_;    // the team that its last death is a point for
    int dealt_ = 0;                  // damage in its name that no victim has confirmed yet

    bool chatFilter(const CallInfo& info);
    float _lastChatMessage = -10;
    int _lastNNChatMsg = 0;

    std::unique_ptr<NetworkPlayer> botPlayer_;
    bool initialized = false, notSetMaxHealth = false, isDressed_ = false;

    Ref<AudioSource> footStepSource, damageSource_;
    Ref<DressScript> dressScript_;
    Ref<Object> corpse_;
    Vector3 _camPos{0};
    float stepOffset_ = 0;    // how far the eyes are behind the feet on a step
    float crouchOffset_ = 0;
    Vector3 _fpsSlowdown{0};    // degrees that the weapon is behind the view
    float fpsSlowdownMul = 0.3f, fpsReturnTime = 19;

    movement::Heading heading_;
    bool freezed = false;
    int _jumpStep = 0, _lastInputCode = 0;
    float nextFallReport_ = 0;
    float nextJump = 0, nextControl = 0, nextStepTime = 0, slowMoveDelay = 0;
    float nextTimeRegen = 0, deltaRegen = 0.05f, deltaRegenBot = 0.15f;
    std::set<int> TakenDamageList;    // who has reported its death
    int oldcell = -1;                 // the health that others know, in percent
};

}
