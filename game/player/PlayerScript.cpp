#include "game/player/PlayerScript.h"

#include "engine/animation/Animator.h"
#include "engine/audio/AudioSource.h"
#include "engine/base/Log.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/TextLayout.h"
#include "engine/net/Realtime.h"
#include "engine/physics/CharacterController.h"
#include "engine/scene/World.h"
#include "engine/scene/layers.h"
#include "game/core/GameLayer.h"
#include "game/core/Tess.h"
#include "game/core/TessApp.h"
#include "game/core/gameTypes.h"
#include "game/core/shownName.h"
#include "game/player/BotPlayer.h"
#include "game/player/CardsReader.h"
#include "game/player/Claims.h"
#include "game/player/FPSCamera.h"
#include "game/player/LocalMind.h"
#include "game/player/Looks.h"
#include "game/player/PlayerEyes.h"
#include "game/player/Wounds.h"
#include "game/player/cardRecord.h"
#include "game/rules/Battle.h"
#include "game/rules/BattleListener.h"
#include "game/rules/GameTypeControllerBase.h"
#include "game/server/GameParamsScript.h"
#include "game/server/InventoryScript.h"
#include "game/server/login.h"

// Ownership, start-up and team set-up of an avatar.
namespace tess {

namespace {

template<class Part>
Ref<Part> partOf(Object& avatar) {
    const Ref<Part> given = avatar.get<Part>();
    return given ? given : Ref<Part>(avatar.add<Part>());
}

}

PlayerScript::PlayerScript() = default;
PlayerScript::~PlayerScript() = default;

void PlayerScript::describe(Describe<PlayerScript>& avatar) {
    avatar.field("zombieConfig", &PlayerScript::zombieConfig)
        .field("initialized", &PlayerScript::initialized)
        .field("playerName", &PlayerScript::playerName)
        .field("Score", &PlayerScript::Score)
        .field("frags", &PlayerScript::frags)
        .field("deadTimes", &PlayerScript::deadTimes)
        .field("team", &PlayerScript::team)
        .field("moveDir", &PlayerScript::moveDir)
        .field("freezed", &PlayerScript::freezed)
        .property("crouches", &PlayerScript::crouches, &PlayerScript::crouch)
        .field("walkSpeed", &PlayerScript::walkSpeed)
        .field("runSpeed", &PlayerScript::runSpeed)
        .field("sprintSpeed", &PlayerScript::sprintSpeed)
        .field("jumpSpeed", &PlayerScript::jumpSpeed)
        .field("saveFallVelocity", &PlayerScript::saveFallVelocity)
        .field("fallDamage", &PlayerScript::fallDamage)
        .field("stepDeltaTime", &PlayerScript::stepDeltaTime)
        .method("ChatPlayerMessage", &PlayerScript::ChatPlayerMessage)
        .method("Freeze", &PlayerScript::Freeze)
        .method("UnFreeze", &PlayerScript::UnFreeze)
        .method("SetSlowMove", &PlayerScript::SetSlowMove)
        .method("Teleport", &PlayerScript::Teleport)
        .method("ApplyFlash", &PlayerScript::ApplyFlash)
        .method("LukeExit", &PlayerScript::LukeExit)
        .method("SurvivalRespawn", &PlayerScript::SurvivalRespawn)
        .method("Respawn", &PlayerScript::Respawn)
        .method("SetView", &PlayerScript::SetView)
        .method("SendSetTeam", &PlayerScript::SendSetTeam)
        .method("SynhronizePlayer", &PlayerScript::SynhronizePlayer)
        .method("AEStopJump", &PlayerScript::AEStopJump)
        .method("AE_Up", &PlayerScript::AE_Up)
        .remoteForAll("_SendSetTeam", &PlayerScript::_SendSetTeam, From::ownerOrMaster)
        .remote("_SetMySourceTeam", &PlayerScript::_SetMySourceTeam, From::ownerOrMaster)
        .remote("_ImRiconnectingSayMyTeam", &PlayerScript::_ImRiconnectingSayMyTeam)
        .remoteForAll("_SendChangeBossFlags", &PlayerScript::_SendChangeBossFlags)
        .remoteForAll("_RefreshStatsBot", &PlayerScript::_RefreshStatsBot)
        .remote("_RcvInput", &PlayerScript::_RcvInput)
        .remoteForAll("_Teleport", &PlayerScript::_Teleport)
        .remote("_Freeze", &PlayerScript::_Freeze, From::anyone)
        .remote("_UnFreeze", &PlayerScript::_UnFreeze)
        .remote("_ApplyFlash", &PlayerScript::_ApplyFlash, From::anyone)
        .remoteForAll("_spectatorActive", &PlayerScript::_spectatorActive)
        .remoteForAll("_Respawn", &PlayerScript::_Respawn, From::ownerOrMaster)
        .remote("_RestoreInventory", &PlayerScript::_RestoreInventory, From::ownerOrMaster)
        .remote("_ChatMessage", &PlayerScript::_ChatMessage)
        .remote("_ChatTeamMessage", &PlayerScript::_ChatTeamMessage);
}

// Identity

Ref<NetworkPlayer> PlayerScript::player() const {
    if (botPlayer_) return *botPlayer_;
    Ref<NetworkView> network = view();
    if (!network) return {};
    Ref<NetworkPlayer> owner = network->player();
    return owner || realtime().room() ? owner : Ref<NetworkPlayer>(realtime().player());
}

Presence PlayerScript::presence() const {
    const float longestSilence = Tess::BCS ? Tess::BCS->updatePlayerTimeout : 4;
    if (kind == 1 && silence() > longestSilence) return Presence::lost;
    return escaped ? Presence::escaped : Pawn::presence();
}

void PlayerScript::tell(PlayerInfo& row) {
    row.ps = *this;
    if (!playerName.empty()) row.Name = strip(playerName);
    row.onlineId = onlineId;
    row.Frags = frags;
    row.Infected = Infected;
    row.Deaths = deadTimes;
    row.Level = level;
    row.Score = Score;
    row.GiveDamage = GiveDamage;
    row.Team = team;
    row.Like = Likes;
}

Ref<PlayerScript> PlayerScript::FromId(int id) {
    Ref<NetworkView> found = id > 0 ? realtime().view(id) : nullptr;
    return found ? found->get<PlayerScript>() : nullptr;
}

Ref<PlayerScript> PlayerScript::OfPlayer(const Ref<NetworkPlayer>& player) {
    if (!player) return {};
    if (Ref<PlayerScript> avatar = player->avatar.as<PlayerScript>()) return avatar;
    if (!Tess::BCS) return {};
    for (const auto& row : Tess::BCS->playersInfo) {
        if (row.ps && row.ps->view() && row.ps->view()->player() == player) return row.ps;
    }
    return {};
}

int PlayerScript::wearer() const { return looks->wearer(); }

// Start

void PlayerScript::created() {
    wounds = partOf<Wounds>(object());
    claims = partOf<Claims>(object());
    looks = partOf<Looks>(object());
    _playerConfig = playerConfig;
    controller = get<CharacterController>();
    animator = get<Animator>();
    CamerasOBJECT = object().find("CameraObj");
    cameraComp = object().getBelow<Camera>(true);
    if (cameraComp) _camPos = cameraComp->object().parent()->transform().localPosition();
    if (Ref<Object> hand = animator ? animator->bone(Bone::rightHand) : nullptr; hand && weaponObjHand)
        weaponObjHand->setParent(hand.get(), Reparent::resetPose);
    // After a stall, this avatar, its first records and its first grenade can arrive in one frame, before start().
    spawnTime = gameTime();
    renewItems();
    // The first record leaves before start(), so a returning avatar must stand in its old place already, and be dead if the others know
    // that. A death that they have missed is a call of its own, which counts it.
    const Ref<NetworkPlayer> owner = view() ? view()->player() : nullptr;
    if (!Tess::BCS || !Tess::BCS->isReconnecting || !owner || !owner->isLocal()) return;
    const auto last = Tess::BCS->lastLives.find(view()->data.empty() ? owner->nickname : BotPlayer::nameOf(*view()));
    if (last == Tess::BCS->lastLives.end()) return;
    transform().setPosition(last->second.place);
    const int knownDeaths = owner->properties["@d_time"].as<int>(0);
    dead = view()->data.empty() && last->second.isOver && last->second.record.deadTimes <= knownDeaths;
}

void PlayerScript::Init() {
    if (std::exchange(initialized, true)) return;
    Ref<NetworkView> network = view();
    bot = network && !network->data.empty();
    if (bot) botPlayer_ = std::make_unique<BotPlayer>(*network);
    kind = player() && player()->isLocal() ? 0 : 1;
}

void PlayerScript::start() {
    if (!initialized) {    // otherwise the first record has told them already
        correctPlayerPos = transform().position();
        correctPlayerRot = transform().rotation();
    }
    rotationX = transform().angles().y;
    lastUpdateTime = gameTime();
    Init();
    if (Ref<NetworkPlayer> who = player()) {
        uid = who->nickname;
        who->avatar = *this;
    }
    if (Ref<NetworkView> network = view()) onlineId = network->id;
    if (isOwn())
        startOwn();
    else if (bot && runsHere())
        startBot();
    else
        startCopy();
    if (std::exchange(keepsArms_, false)) takeUpArms();
    if (Tess::BCS) Tess::BCS->PlayerSpawned(*this);
    if (dead) looks->BecomeDead();
    if (realtime().player().isMaster() && realtime().room()) _ImRiconnectingSayMyTeam(static_cast<int16_t>(team), {});
}

void PlayerScript::startOwn() {
    object().setLayer(GameLayer::ThisPlayer);
    cameraComp->order = 1;
    cameraComp->showLayer(GameLayer::Editor, false);
    for (const char* layer : {"UI", "MenuRoom", "FPSWeapon"}) cameraComp->showLayer(layerByName(layer), false);
    cameraComp->object().parent()->add<FPSCamera>();
    eyes = object().add<PlayerEyes>();
    mind = object().add<LocalMind>();
    if (Tess::BCS) Tess::BCS->ps = *this;
    armor = maxArmor = 0;
    takeProfile();
    if (const CharacterParamsObj* character = characterParams())
        TessAnalytics::SendStat("Start character", {{"character", character->name()}});
    SetView(false);
    SynhronizePlayer();
    Spawn();
    tellBattle(&BattleListener::avatarEntered);
    if (!dead) return;
    const bool hasNextLife = !onlooker && rules().teamOfNextLife(*this);
    hasNextLife ? tellBattle(&BattleListener::fightShown, false) : Spectator(escaped);
}

// Weapons that the avatar has found, and the bomb, are no longer on the map. With new supplies they would be lost.
void PlayerScript::takeUpArms() {
    static_cast<Arms&>(*this) = Tess::BCS->lastLives.at(player()->nickname).arms;
    drawWeapon();
}

void PlayerScript::showToOthers() {
    object().setLayer(GameLayer::Player);
    if (cameraComp) cameraComp->object().setActive(false);
    SetView(true);
}

void PlayerScript::startCopy() {
    constexpr float moment = 1;    // second
    showToOthers();
    Spawn();
    if (const Ref<NetworkView> network = view(); network && network->age() > moment) {
        // An older avatar has left the place of its creation. Its next record brings the copy to its real place.
        Ghetto();
        spawnTime -= network->age();    // so the copy isn't protected as a newborn avatar
    }
    Ref<NetworkPlayer> who = player();
    if (!who) return;
    const Table& known = who->properties;
    if (known.contains("@w")) ChangeWeapon(known["@w"].as<int>(-1), -2);
    if (known.contains("@team")) SetTeam(known["@team"].as<int>(-1), true);
    if (bot && Tess::BCS) Tess::BCS->SyncBot(who, false);
    ReadSynhronizePlayer({});
    claims->replaceLast();
}

// A new bot's name, team and look are in the data that its NetworkView was created with. After a reconnect, the room's
// properties are newer.
void PlayerScript::startBot() {
    showToOthers();
    mind = Mind::ofBots(object());
    Table& known = player()->properties;
    const bool isBack = Tess::BCS && Tess::BCS->lastLives.contains(player()->nickname);
    if (isBack) known.merge(realtime().room()->properties[player()->nickname].as<Table>({}));
    const Table stored = known;
    ReadSynhronizePlayer({});
    SetTeam(stored["@team"].as<int>(1), true);
    Spawn();
    if (isBack) {
        restoreProperties(stored);
        SynhronizePlayer();
    }
    if (Tess::BCS) Tess::BCS->SyncBot(player(), true);
}

void PlayerScript::destroyed() {
    if (bot && Tess::BCS) Tess::BCS->DropBot(player(), runsHere());
}

// Team

bool PlayerScript::isZombie() const { return team == 0 && rules().traits().hasZombies; }

void PlayerScript::SetConfig(int, bool resp) {
    _playerConfig = isZombie() && zombieConfig ? zombieConfig : playerConfig;
    if (!isZombie()) {
        caught = alphaZombie = false;
        if (runsHere()) clearPoison();
    }
    characterConf = CardsReader::GetCardsInSlots(*this);
    RestartSkills();
    _weaponPickup.clear();
    maxHealth = SetMaxHealth() + static_cast<int>(characterConf[CardsParamObj::TypeBuffs::AddHealth]);
    if (!notSetMaxHealth) health = maxHealth;
    notSetMaxHealth = false;
    if (isZombie() || resp) fillQuickInventory();
    ChoseFirstAvailWeapon();
    SynchronizeCharacterConfig(selectCharacter);
    if (isOwn()) tellBattle(&BattleListener::cardsChanged);
}

int PlayerScript::SetMaxHealth() const {
    const CharacterParamsObj* character = characterParams();
    if (!character) return config().maxHealth;
    const List<float>& range = isZombie() ? character->MaxHPZombie : character->MaxHPPeople;
    if (range.size() < 2) return config().maxHealth;
    int known = std::clamp<int>(selectCharacter, 0, PlayerGoods::characterLimit - 1);
    int steps = Tess::GPS ? static_cast<int>(Tess::GPS->xpFromLvl.size()) - 1 : 0;
    int level = Tess::GPS && !bot ? Tess::GPS->characterLvl[known] : 0;
    const int usual = static_cast<int>(CardsReader::GetImpactFromLevel(range[0], range[1], level, steps));
    // Events of the infection make only players stronger.
    const bool isSlice = bot && Tess::GPS && Tess::GPS->botConfig;
    const float share = isSlice ? Tess::GPS->botConfig->slice / 100 : rules().healthFactor(team);
    return std::max(1, static_cast<int>(share * static_cast<float>(usual)));
}

void PlayerScript::RefreshStats() {
    static_cast<RoundRecord&>(*this) = {.Score = Score, .caught = caught, .alphaZombie = alphaZombie};
}

void PlayerScript::RefreshStatsBot() {
    if (runsHere()) view()->call("_RefreshStatsBot", To::all);
}

// Once bots come no more, the round has begun, and its kills stay.
void PlayerScript::_RefreshStatsBot(const CallInfo&) {
    if (bot && rules().takesBots()) RefreshStats();
}

void PlayerScript::takeProfile() {
    if (!Tess::GPS) return;
    const GameParamsScript& profile = *Tess::GPS;
    selectCharacter = static_cast<int16_t>(profile.shownCharacter());
    characterLevel = profile.characterLvl[selectCharacter];
    playerName = shownName(realtime().player().properties, ownName());    // the name that the others see
    level = profile.playerLevel;
    looks->person = profile.playerId;
    looks->PlayerDressSkin(profile.numSkinsCharacters[selectCharacter], profile.playerClothesStr(), true);
}

void PlayerScript::RestoreInventory() { view()->call("_RestoreInventory", view()->player(), false); }

void PlayerScript::_RestoreInventory(bool renew, const CallInfo& info) {
    const bool isByMaster = info.sender && info.sender != view()->player();
    if (isByMaster && !rules().bringsSupplies()) return;
    if (!keepsArms_) ClearSpec();
    renewSupplies(renew);
    if (!isOwn()) return;
    SetConfig(team, true);
    if (rules().traits().mode == GameMode::cooperative) canRestoreInventory = false;
}

// Cards

void PlayerScript::SynchronizeCharacterConfig(int character) {
    tellProperties({{"@cr", cardRecord(CardsReader::wornCards(character, bot))}});
}

void PlayerScript::RestartSkills() {
    effects.clear();
    canUseWeapon = true;
    if (isOwn()) tellBattle(&BattleListener::cardReady, -1);
}

void PlayerScript::ConvertCardsToValue() {
    if (!characterConf.value) characterConf.value = std::make_shared<CharacterConfic::Values>();
    Ref<NetworkPlayer> who = player();
    const std::string record = who ? who->properties["@cr"].as<std::string>("") : "";
    if (record.empty()) return;
    if (auto cards = readCardRecord(record, CardsReader::cardCount())) CardsReader::applyWorn(*this, *cards);
}

}
