#pragma once

#include "engine/net/ViewStream.h"
#include "game/player/Slot.h"
#include "game/player/movement.h"
#include "game/rules/RoundRecord.h"
#include "game/weapons/ArmedPawn.h"

namespace tess {

class AudioSource;
class Claims;
class Looks;
class NetworkPlayer;
class PlayerEyes;
class Wounds;

// The avatar of a player or a bot: who it is, how it moves, and its lives. The same class runs the own avatar and the copies of
// all others: each client moves the avatars that it runs and tells the rest. ArmedPawn has the weapons, Wounds the damage,
// Looks the figure, PlayerEyes the own player's view, and a Mind decides what the avatar does.
class PlayerScript : public ArmedPawn, public RoundRecord, public Streamed {
    COMPONENT(PlayerScript, ArmedPawn)

public:
    PlayerScript();
    ~PlayerScript() override;

    Ref<Wounds> wounds;
    Ref<Claims> claims;
    Ref<Looks> looks;
    Ref<PlayerEyes> eyes;    // of the own avatar

    // Identity. A bot has a NetworkPlayer of its own that belongs to no client.
    Ref<NetworkPlayer> player() const override;
    std::string uid, playerName;
    int level = 0;
    int getTeam() const override { return team; }
    int wearer() const override;
    Presence presence() const override;
    // Seconds since its client's last record.
    float silence() const { return runsHere() ? 0 : gameTime() - lastUpdateTime; }
    float distanceFrom(Vector3 place) override;
    bool hasJumped() override;
    bool takeLaunch(const std::string& projectile) override;
    double lateness() override;
    void seeHealing(int health) override;
    void tell(PlayerInfo& row) override;
    static Ref<PlayerScript> FromId(int id);
    static Ref<PlayerScript> OfPlayer(const Ref<NetworkPlayer>& player);

    // Set-up
    void Init();    // finds out who runs the avatar; its first record may need that before start()
    Asset<PlayerConfig> zombieConfig;
    void SetConfig(int team, bool resp);    // applies the team; resp: with a new quick inventory
    void RestoreInventory();
    List<Slot> slots;                               // abilities of the worn cards
    List<const CardsParamObj::Effects*> effects;    // card effects that are running on this avatar

    // Properties of its player, by which the other clients know it
    void SynhronizePlayer();
    void ReadSynhronizePlayer(const Table& changes);    // an empty table: all properties
    void RefreshStats();
    void RefreshStatsBot();    // on all clients

    // Team and boss flags
    bool isZombie() const override;    // team 0 are zombies only in game types with hasZombies
    bool super = false, invulnerable = false;
    void SetTeam(int team, bool resp);
    void SendSetTeam(int team, bool respawn, bool alphaZombie, bool sourceTeamToo, bool super);
    void SendChangeBossFlags(bool invulnerable, bool super);

    // State for the copies, four times a second
    void stream(ViewStream& stream, const CallInfo& info) override;
    Vector3 correctPlayerPos{-10000, -10000, 0};    // of a copy: the last streamed position
    bool showPanic = false;

    // Movement
    bool onlyMove = false;    // can't use or fire anything
    float runSpeed = 5;
    CubePhys typePhys = CubePhys::air;    // around its body
    float getHeight() const { return controls.down ? config().heightCrounch : config().height; }
    bool canSprint() const;    // not with a heavy gun
    bool isSlowed() const;
    void slowDown(float seconds);
    bool ShowFreeze() const { return freezed; }
    void Freeze(const Asset<FreezeStruct>& freeze);
    void UnFreeze();
    void Teleport(Vector3 position);
    void Ghetto();    // moves a copy far below the map while its client is silent or sends an impossible place

    // View
    float minimumY = -90, maximumY = 90;    // limits of the pitch
    void SetView(bool isThirdPerson);
    bool takesInput() const { return !dead && !paused && nextControl <= gameTime(); }

    // Watching only
    bool onlooker = false;
    void Spectator(bool escaped);

    void ChatPlayerMessage(const std::string& message, bool toTeam);

    // Lives
    int points = 0;
    float nextRespawnTime = 0, deadTime = 0;
    Vector3 deadAlphaPos{0};                    // place of the last death, where a zombie returns
    void DamageOther(Pawn& victim) override;    // tells its player that he has hit
    void endLife();
    void beginLife(Vector3 position);
    void Respawn();
    void SurvivalRespawn(Vector3 position);

protected:
    void created() override;
    void start() override;
    void update() override;
    void destroyed() override;
    void touched(Collider& other) override;

private:
    void startOwn();
    void showToOthers();
    void startBot();    // one that this client runs
    void startCopy();
    void takeProfile();
    void takeUpArms();

    // Calls from other clients
    void _SendSetTeam(int team, bool respawn, bool alphaZombie, bool super, const CallInfo& info);
    void _SetMySourceTeam(int known, const CallInfo&) {
        if (known == team) SourceTeam = known;
    }
    void _ImRiconnectingSayMyTeam(int16_t team, const CallInfo& info);
    void _SendChangeBossFlags(bool invulnerable, bool super, const CallInfo& info);
    void _RefreshStatsBot(const CallInfo& info);
    void _RcvInput(int code, float yaw, Vector3 velocity, const CallInfo& info);
    void _Teleport(Vector3 position, const CallInfo& info);
    void _Freeze(float seconds, const CallInfo& info);
    void _UnFreeze(const CallInfo& info);
    void _ApplyFlash(Vector3 position, const CallInfo& info);
    void _spectatorActive(bool escaped, const CallInfo& info);
    void _Respawn(Vector3 position, const CallInfo& info);
    void _RestoreInventory(bool renew, const CallInfo& info);
    void _ChatMessage(const std::string& message, const CallInfo& info);
    void _ChatTeamMessage(const std::string& message, int team, const CallInfo& info);

    // Team, properties and cards
    Table ownProperties() const;
    void tellProperties(const Table& news);
    void restoreProperties(const Table& stored);
    void ImRiconnectingSayMyTeam();
    void ChangeBossFlags(bool invulnerable, bool super);
    int SetMaxHealth() const;    // computes the maximum from character and level; cards are added by SetConfig()
    void SynchronizeCharacterConfig(int character);
    void ConvertCardsToValue();
    void RestartSkills();    // makes all cards ready again
    void clearPoison();      // removes the zone that its cards have put around it

    // A frame
    void LocalUpdate();
    void tellInput();
    void PlayerReact();
    void DeadUpdate();
    void followStream();
    void extrapolate(CubePhys floor);
    void updateFieldOfView();
    void animate(CubePhys floor);
    void look();

    // Movement
    void move();
    void PhyUpdate();
    void tryJump();
    Vector3 wayOffCeiling() const;
    bool isAtShore(float highest) const;    // in metres above the feet
    void footsteps(bool walks);
    void StepSound();
    void setStance(float height);
    bool crouches() const { return controls.down; }
    void crouch(bool down) { controls.down = down; }
    CubePhys cubeAt(float height) const;
    CubePhys floorType() const { return grounded ? CubePhys::solid : cubeAt(-0.5f); }
    movement::Speeds speeds() const;
    float gravity() const;
    void hitByWorld(int damage, int16_t cause);
    void SetSlowMove();
    void AEStopJump();
    void AE_Up();

    void ApplyFlash(Vector3 position);
    void LukeExit();

    // Lives
    void Spawn();
    float revivalTime() const;

    void ChatMessage(const std::string& message);
    void ChatTeamMessage(const std::string& message, int team);
    bool chatFilter(const std::string& message, const CallInfo& info);
    float _lastChatMessage = -10;
    int _lastNNChatMsg = 0;

    std::unique_ptr<NetworkPlayer> botPlayer_;
    bool keepsArms_ = false;    // it goes on with the life that a lost connection has interrupted
    bool initialized = false, notSetMaxHealth = false, canRestoreInventory = true, interSpectator = true;

    Ref<AudioSource> footStepSource;
    Vector3 _camPos{0};
    float stepOffset_ = 0;    // metres that the eyes are behind the feet on a step
    float crouchOffset_ = 0;
    Vector3 _fpsSlowdown{0};    // degrees that the weapon is behind the view
    float fpsSlowdownMul = 0.3f, fpsReturnTime = 19;

    float walkSpeed = 2, sprintSpeed = 10, jumpSpeed = 6;
    float saveFallVelocity = 10, fallDamage = 10;
    float stepDeltaTime = 0.3f;
    CubePhys currentTypePhysFloor = CubePhys::air;    // below its feet
    movement::Heading heading_;
    bool freezed = false;
    int _jumpStep = 0, _lastInputCode = 0;
    bool leaps_ = false;         // a jump has begun that copies don't know of
    Vector3 toldVelocity_{0};    // the last that copies know of
    float nextInputCall_ = 0;    // game time
    float nextFallReport_ = 0;
    float nextJump = 0, nextControl = 0, nextStepTime = 0, slowMoveDelay = 0;

    float lastUpdateTime = 0;    // game time of the last streamed record
    Quaternion correctPlayerRot = noRotation;
};

}
