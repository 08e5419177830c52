#pragma once

#include "engine/base/List.h"
#include "engine/graphics/View.h"
#include "engine/net/ViewStream.h"
#include "engine/physics/Physics.h"
#include "engine/scene/Template.h"
#include "game/catalogue/FastInventar.h"
#include "game/loot/Slot.h"
#include "game/player/ItemUses.h"
#include "game/player/Pawn.h"
#include "game/player/PlayerConfig.h"
#include "game/player/movement.h"
#include "game/weapons/ballistics.h"

#include <map>
#include <optional>
#include <set>

namespace tess {

class Animator;
class AudioClip;
class AudioSource;
class Camera;
class CharacterController;
class CharacterParamsObj;
class DressScript;
class ItemPropsScript;
class NetworkObjectScript;
class NetworkPlayer;
class NetworkView;
class Renderer;
class WeaponParamsObj;
class WeaponScript;
class WeaponWorld;

// The avatar of a player or a bot. The same class runs the own one and the copies of all others: each client moves what it
// runs and tells the rest.
class PlayerScript : public Pawn, public Streamed {
    COMPONENT(PlayerScript, Pawn)

public:
    PlayerScript();
    ~PlayerScript() override;

    // Whose it is. A bot has a player of its own, who is nobody's client. `kind` follows from it.
    Ref<NetworkPlayer> player();
    Ref<NetworkView> view() const;
    bool runsHere() const;                      // this client moves it and decides for it
    bool isOwn() const { return kind == 0; }    // the local player looks through its eyes
    int onlineId = 0;                           // of its network view
    std::string uid, playerName;
    int level = 0;
    int getTeam() const override { return team; }
    static Ref<PlayerScript> FromId(int id);
    static Ref<PlayerScript> OfPlayer(const Ref<NetworkPlayer>& player);

    // Set-up
    Asset<PlayerConfig> playerConfig, zombieConfig;    // of the template
    const PlayerConfig& config() const;                // the one in force
    bool isZombie() const;                             // people can be in team 0, too
    int16_t selectCharacter = 0;
    const CharacterParamsObj* characterParams() const;    // none without catalogues
    Ref<NetworkObjectScript> NO;
    void Init();
    void SetConfig(int team, bool resp);    // what follows from the team; resp: with a new quick inventory
    int SetMaxHealth() const;               // without the cards' share
    void SetIcoTeam();
    void SynchronizeCharacterConfig(int character);
    void ConvertCardsToValue();
    List<Slot> slots;                               // what its cards can do
    List<const CardsParamObj::Effects*> effects;    // that cards have on it now
    bool canUseWeapon = true;                       // not while a card makes it run
    void RestartSkills();                           // all are ready again
    void AddPlayerBonuses() {}
    void ShowMyTeam() {}

    // What the others know of it, as properties of its player
    int Score = 0, frags = 0, deadTimes = 0, Likes = 0, Infected = 0, infection = 0, KillZombi = 0, GiveDamage = 0;
    bool TeamWinner = false, DieInChest = false;
    float SecondInChest = 0;
    int playerSkin = 0;
    std::string playerClothes;    // "5;-1;7": by place
    int person = 0;               // decides the colours of plain clothes
    void SynhronizePlayer();
    void ReadSynhronizePlayer(const Table& changes);    // an empty one: all of them
    void RefreshStats();
    void RefreshStatsBot();

    // Team and boss flags
    int SourceTeam = 1;    // at the start of the round
    bool super = false, invulnerable = false, alphaZombie = false;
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
    bool isHide = false, escaped = false, showPanic = false;

    // Controls, read in each frame of the own avatar
    bool controlLeft = false, controlRight = false, controlForward = false, controlBackward = false, controlJump = false,
         controlDown = false, controlFire1 = false, controlFire1Down = false;
    Vector2 analogMove{0};
    bool paused = false;      // takes no input and stands still
    bool onlyMove = false;    // neither uses nor fires anything
    bool abilityLookPlayers = false;
    void ToggleHud(bool on);
    void Ghetto();    // out of sight: nobody knows where it is

    // Movement
    Vector3 moveDir{0};    // velocity in its own frame
    bool grounded = true;
    float walkSpeed = 2, runSpeed = 5, sprintSpeed = 10, jumpSpeed = 6;
    float saveFallVelocity = 10, fallDamage = 10;
    float stepDeltaTime = 0.3f;
    CubePhys typePhys = CubePhys::air, currentTypePhysFloor = CubePhys::air;    // what its body is in, and its feet
    float getHeight() const { return controlDown ? config().heightCrounch : config().height; }
    void SetSlowMove();
    float GetSlowMoveDelay() const { return slowMoveDelay; }
    bool ShowFreeze() const { return freezed; }
    void Freeze(const Asset<FreezeStruct>& freeze);
    void UnFreeze();
    void Teleport(Vector3 position);
    bool HasNoObstacle(Vector3 direction) const;
    void StepSound();

    // Look and aim
    float rotationX = 0, rotationY = 0;    // yaw of the body, pitch of the view: up is positive
    float sensitivityX = 15, sensitivityY = 15, minimumY = -90, maximumY = 90;
    float fieldOfView = 60, fieldOfViewAim = 30, fieldOfViewZoom = 15, zoom_value = 60;
    Ref<Camera> cameraComp;
    Ref<Object> CamerasOBJECT;
    bool view3face = false;
    Ray getCamRay(bool offset) const;    // offset: begins half a metre behind the eyes
    bool aimMode() const { return _aimMode; }
    void setAimMode(bool on);
    void DrawAims();
    void SetView(bool isThirdPerson);
    struct Veil {
        Asset<Texture> texture;
        Color color;
    };
    std::vector<Veil> veils() const;    // lie over what its player sees, the first one at the back
    void ApplyFlash(Vector3 position);
    Ref<Object> leftHandTransform() const;

    // The view of the dead and of those who only watch
    bool onlooker = false, interSpectator = true;
    void Spectator(bool escaped);
    void LukeExit();
    Ref<PlayerScript> FindTeamMateToFollow() const;

    // Body
    Ref<Renderer> skin;
    Ref<Object> bones;            // what hits meet
    Ref<Object> textGO;           // name plate
    Ref<Renderer> rankPlane;      // and the badge of its rank on it
    void onAssetsLoaded(int pack);
    Ref<Object> weaponObjHand;    // where others see the weapon
    Asset<Template> ragdoll;
    void PlayerDressSkin(int skin, const std::string& clothes, bool always);
    void BecomeDead();

    // Quick inventory and weapon
    List<FastInventar>& fastInventar() { return _inventory; }
    int chosenFastInventar = -1;
    int currentWeapon = -1, currentWeaponSkin = -1;
    List<int> bullets, clips;    // by weapon: in reserve, in the gun
    std::map<int, int> _weaponPickup;
    void ChoseFastInventar(int slot);
    void ChoseFastInventarWheel(int shift);    // to the next weapon
    void ChangeWeaponSlot(int slot);
    void ChoseFirstAvailWeapon();
    void ChangeWeapon(int weapon, int skin);
    void RedrawWeapon();
    void GetNewWeapon(int weapon, int rounds, int skin);    // the gun in its place falls down
    void DropWeapon(int weapon);
    void RemoveWeapon(int weapon);
    bool HasWeaponPickup(int weapon) const { return _weaponPickup.contains(weapon); }
    void GiveLotOfDrop(const List<FastInventar>& weapons);
    void RestoreInventory();
    bool canRestoreInventory = true;
    void PickupItemTrigger();                              // the weapon at its feet
    const WeaponParamsObj* currentWeaponParams() const;    // none with empty hands
    Ref<WeaponScript> weaponGOScript;                      // in its hands

    // Items of the quick inventory
    bool canUse(const FastInventar& item) const;    // this avatar, at this moment
    int itemCnt(int item) const;                    // that are left for this life
    int UseItemMagic(int item);                     // spends one; 2: it can't
    bool DoUseMagic(int item, float value);         // whether it changed anything; `value` instead of the item's own, unless it is 0
    void DoUseSpec(int item);
    bool CanPlace(const Ref<ItemPropsScript>& item) const;
    List<Ref<Object>> ownedSpec;    // what it has put down
    void ClearSpec();

    // Shots and ammunition
    void CreateShot(Vector3 from, Vector3 direction, int weapon);
    Vector3 calcShotPoint(Vector3 from, Vector3 direction, float distance) const;
    float nextShotTime = 0, lastShotTime = 0;
    float shotSpread() const;    // degrees, as the crosshair shows it
    void ReloadGun();
    bool rechargingWeapon = false;
    float rechargeProgress() const;                  // 0 to 1
    void GetNewBullets(int amount);                  // 0: as many as each weapon takes
    bool hasLimitedAmmo() const;                     // else each reload fills the clip
    void RestoreBullets(const std::string& code);    // two digits of the server's for each kind

    // Chat
    void ChatPlayerMessage(const std::string& message, bool toTeam);
    void ChatMessage(const std::string& message);
    void ChatTeamMessage(const std::string& message, int team);

    // Health, death and the next life
    int health = 100, maxHealth = 100, armor = 0, maxArmor = 100;
    int damageTaken = 0;    // since its last death, as far as this client has seen it
    int points = 0;
    int characterLevel = 0;
    bool caught = false;
    float painAlpha = 0, invulnerabilityTime = 0, spawnTime = 0, nextRespawnTime = 0, deadTime = 0;
    Vector3 deadAlphaPos{0};
    void ApplyDamage(const Asset<DamageMessage>& hit);
    void DamageOther(Pawn& victim) override;    // its player sees that he has hit
    void GiveDamagem(int damage);
    void YouKilledPlayerFull(int killer, int victim, int16_t weaponType, int points, bool headshot);
    void YouKilledMonster(const Ref<Pawn>& monster, int points);
    void Die(int killer, int points, bool headshot, int16_t weaponType, int16_t damage);
    void AddHealth(int health, int armor);
    void RestoreHealth();
    void AddInvulnerabilityTime();
    void Respawn();
    void SurvivalRespawn(Vector3 position);
    Vector3 randomRespawnPlace() const;
    void Spawn();

protected:
    void created() override;
    void start() override;
    void update() override;
    void lateUpdate() override;
    void destroyed() override;
    void touched(Collider& other) override;
    void triggerStayed(Collider& other) override;
    void triggerLeft(Collider& other) override;

private:
    // Set-up
    void startOwn();
    void startCopy();
    void takeProfile();
    void fillQuickInventory();
    static int slotOfWeapon(int weapon);
    FastInventar inSlot(int slot) const;    // nothing where there is no such slot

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
    void _GiveLotOfDrop(const std::vector<int>& weapons, const CallInfo& info);
    void _UseItemMagic(int item, const CallInfo& info);
    void _CreateShotMin(const CallInfo& info);
    void _CreateRechargeSound(int weapon, const CallInfo& info);
    void _CreateEmptyClipEvent(int weapon, const CallInfo& info);
    void _ChatMessage(const std::string& message, const CallInfo& info);
    void _ChatTeamMessage(const std::string& message, int team, const CallInfo& info);

    // Properties
    Table ownProperties() const;
    void restoreProperties(const Table& stored);

    // A frame
    void LocalUpdate();
    void PlayerInput();
    void PlayerReact();
    void use();
    bool activate(const RayHit& seen);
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
    movement::Wish wish() const;
    movement::Speeds speeds() const;
    float gravity() const;
    void hitByWorld(int damage, int16_t cause);
    void AEStopJump();
    void AE_Up();

    // Look
    void look();
    bool helpsAim() const;    // fingers need it, a mouse doesn't
    float reachOfHelp() const;
    void autoAim();
    void autoFire();
    bool aimsByMouse_ = true;
    void turnNameplate();
    void hideBeforeCamera();
    void showRank();
    int wearer() const;    // of its skin: people are told apart by their colours
    bool isUnderwater() const { return currentCubeType == CubePhys::water; }

    // Items
    bool mayUse(const ItemDescObj& item) const;
    Routine _ThrowGrenade(Asset<Template> item, float damage);
    ItemUses itemUses_;
    std::set<int> usedSpec_;    // in this life
    Ref<WeaponWorld> _touchWeapon;

    // Shots
    void _CreateShot(Vector3 point);
    void fire();
    void updateAim();
    void updateReload();
    ballistics::Scatter scatter_;
    float rechargingWeaponStart = 0;

    // Damage
    struct Attack {
        int16_t damage;
        int killer;
        int16_t weaponType;
    };
    std::optional<int> mostDamageOf(const Attack& attack, const PlayerScript& killer) const;
    int16_t damageOf(const Attack& attack, const Ref<PlayerScript>& killer, bool headshot) const;
    void stagger(int damage);
    void suffer(const Attack& attack, int16_t taken, bool headshot);
    void endOwnLife(const Ref<PlayerScript>& killer, bool wasArmed);
    bool mayHurt(const Attack& attack, const Ref<PlayerScript>& killer, const CallInfo& info);
    bool isFriendlyFire(const DamageMessage& hit) const;
    bool isNewborn() const;                                            // the battle lets nobody hurt it yet
    bool isProtected() const { return invulnerable || isNewborn(); }    // as far as this client knows
    bool isOnHead(float height) const;
    void useLastChance();
    void playToItself(const Asset<AudioClip>& sound);
    bool passesVote(const CallInfo& info);
    std::set<int> TakenDamageList;    // who has reported its death
    Ref<AudioSource> damageSource_;

    bool chatFilter(const CallInfo& info);
    float _lastChatMessage = -10;
    int _lastNNChatMsg = 0;

    // Dead view
    void DeadUpdate();
    void follow(PlayerScript& other);

    Ref<NetworkPlayer> _owner;
    std::unique_ptr<NetworkPlayer> botPlayer_;
    bool initialized = false, notSetMaxHealth = false, isDressed_ = false;
    Asset<PlayerConfig> _playerConfig;

    Ref<CharacterController> controller;
    Ref<Animator> animator;
    Ref<AudioSource> footStepSource;
    Ref<DressScript> dressScript_;
    Vector3 _camPos{0};
    float stepOffset_ = 0;    // how far the eyes are behind the feet on a step
    float crouchOffset_ = 0;

    bool _sprint = false, freezed = false;
    int _jumpStep = 0, _lastInputCode = 0;
    float nextFallReport_ = 0;
    float nextJump = 0, nextControl = 0, nextStepTime = 0, slowMoveDelay = 0;
    float nextTimeRegen = 0, deltaRegen = 0.05f, deltaRegenBot = 0.15f;

    bool _aimMode = false, _sniperMode = false;
    float _flashTime = 0;
    Vector3 _fpsSlowdown{0};
    float fpsSlowdownMul = 3, fpsReturnTime = 19;
    CubePhys currentCubeType = CubePhys::air;
    Color waterColor{0, 0.4f, 0.7f, 0.6f};
    struct Air {
        bool fog = false;
        Color color;
        float density = 0;
    } defaultAir_;

    void endInvulnerability();
    void leaveCorpse(const PlayerScript* killer, bool headshot);
    float revivalTime() const;
    Ref<Object> corpse_;
    int oldcell = -1;    // the health that others know, in percent

    int _deadMode = 0;
    Ref<PlayerScript> _folow;

    List<FastInventar> _inventory = List<FastInventar>(10);
};

}
