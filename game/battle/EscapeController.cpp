#include "game/battle/EscapeController.h"

#include "engine/base/format.h"
#include "engine/net/Realtime.h"
#include "engine/scene/World.h"
#include "game/battle/weaponsOnMap.h"
#include "game/catalogue/WeaponParamsObj.h"
#include "game/core/ClientRoot.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/core/networkTemplates.h"
#include "game/mapobjects/LukeExit.h"
#include "game/mapobjects/NewDoorScript.h"
#include "game/net/NetworkObjectScript.h"
#include "game/player/PlayerScript.h"
#include "game/rules/AmmoSpawner.h"
#include "game/rules/Battle.h"
#include "game/rules/BattleListener.h"
#include "game/weapons/WeaponWorld.h"
#include "game/world/ItemPropsScript.h"

#include <algorithm>

namespace tess {

using GameProcess = Battle::GameProcess;

namespace {

enum Side { zombies = 0, people = 1 };
constexpr const char* sectionKey = "cp";    // of the room
constexpr const char* awayKey = "away";     // of the room: somebody has reached the street
constexpr float preparationTime = 15, playTime = 300;
constexpr int followsAfter = 10;    // seconds between the opening of a gate and the first respawn behind it

}

void EscapeController::describe(Describe<EscapeController>& rules) {
    rules.field("curentCheckPoint", &EscapeController::curentCheckPoint);
}

void EscapeController::Initialize() {
    TeamControllerBase::Initialize();
    const auto found = world().all<EscapeConfigLocal>();
    LocalConfig = found.empty() ? nullptr : found.front();
}

void EscapeController::BeginGame() {
    if (realtime().room()) UpdateState(realtime().room()->properties);
    EnterGame(people);
}

void EscapeController::UpdateState(const Table& room) {
    published_.read(room, [this](int next, float seconds) { return ruleOf(next, seconds); });
    if (published_.isRefused()) return;
    curentCheckPoint =
        std::min(room[sectionKey].as<int>(curentCheckPoint), sectionAt(secondsPlayed() + PublishedState::lateness));
}

PublishedState::Rule EscapeController::ruleOf(int next, float seconds) const {
    constexpr float lateness = PublishedState::lateness;
    const bool isTime = published_.secondsLeft() < lateness;
    switch (next) {
    case preparation: return {preparationTime, false};
    case play: return {playTime, published_.state() == preparation && isTime && seconds > playTime - lateness};
    default: return {0, published_.state() == play && (isTime || Tess::BCS->count().living[people] == 0)};
    }
}

float EscapeController::secondsPlayed() const {
    return (published_.state() == preparation ? 0 : playTime) - published_.secondsLeft();
}

void EscapeController::becameMaster() {
    published_.confirm({{sectionKey, curentCheckPoint}});
    if (lacksWeapons()) layOutWeapons();
}

// All avatars and monsters start at the places of the newest section. The map puts these behind the humans.
SpawnPlace EscapeController::placeFor(int team) const {
    if (!LocalConfig || LocalConfig->milestones.empty()) return TeamControllerBase::placeFor(team);
    const auto last = LocalConfig->milestones.size() - 1;
    const auto section = std::min(static_cast<size_t>(std::max(curentCheckPoint, 0)), last);
    const List<Ref<Object>>& points = LocalConfig->milestones[section].chekcPoints;
    return freePlace({points.begin(), points.end()}, team);
}

// The battle is over once the last of the people falls, unless a player without a connection may come back.
bool EscapeController::returnsByItself() const {
    return Tess::BCS->count().living[people] > 0 || Tess::BCS->mayComeBack(people);
}

// Frame

void EscapeController::update() {
    Battle& battle = *Tess::BCS;
    if (battle.gameProcess != GameProcess::game) return;
    if (published_.isRefused()) UpdateState(realtime().room()->properties);
    const PlayersTable::Count count = battle.count();
    if (count.living[people] > 0 || count.playing == 0 || battle.isReconnecting) peopleSeenAt_ = gameTime();
    battle.teamScore = {count.living[zombies], count.living[people], 0, 0};
    tellBattle(&BattleListener::timeLeft, std::max(0, static_cast<int>(published_.secondsLeft())));
    if (published_.state() == over) return end();
    guns_.look();
    tellOrders();
    turnTheDead();
    if (realtime().player().isMaster()) decide();
}

void EscapeController::turnTheDead() const {
    constexpr float seesHimselfFall = 2;    // seconds for which the player sees his body fall
    const Ref<PlayerScript> own = Tess::BCS->ps;
    if (!own || !own->dead || own->onlooker || own->escaped) return;
    own->deadAlphaPos = Vector3(0);    // the view begins at the new place, not where the avatar died
    if (own->team == people && gameTime() > own->deadTime + seesHimselfFall)
        own->SendSetTeam(zombies, true, false, true, false);
}

// The weapons on the floor around an avatar that has only a blade.
std::vector<Vector3> EscapeController::weaponsFor(const PlayerScript& avatar) {
    constexpr float nearby = 25;    // metres
    std::vector<Vector3> places;
    const WeaponParamsObj* held = avatar.currentWeaponParams();
    if (held && held->weaponGroup != WeaponGroup::melee) return places;
    for (const Ref<WeaponWorld>& weapon : WeaponWorld::weaponList) {
        const Vector3 place = weapon->transform().position();
        if (glm::distance(place, avatar.transform().position()) < nearby) places.push_back(place + up);
    }
    return places;
}

void EscapeController::tellOrders() {
    const Ref<PlayerScript> own = Tess::BCS->ps;
    if (!own || !LocalConfig) return;
    std::string order;
    std::vector<Vector3> places;
    if (published_.state() == preparation) {
        order = Localize::escape_arm;
        places = weaponsFor(*own);
    } else if (own->escaped) {
        order = Localize::escape_safe;
    } else if (own->isZombie()) {
        order = Localize::escape_hunt;
    } else {
        order = Localize::escape_run;
        for (const Ref<LukeExit>& street : world().all<LukeExit>()) places.push_back(street->transform().position() + up);
        for (const Milestones& section : LocalConfig->milestones) {
            const int wait = section.timeOpenDoors - static_cast<int>(secondsPlayed());
            if (section.systemDoors.empty() || wait <= 0) continue;
            order = formatText(Localize::escape_wait, wait);
            places.clear();
            for (const Ref<NewDoorScript>& gate : section.systemDoors) {
                if (gate) places.push_back(gate->transform().position() + up * 2.0f);
            }
            break;
        }
    }
    tellBattle(&BattleListener::placesMarked, places);
    giveOrder(order);
}

std::string EscapeController::ownResult() const {
    const Ref<PlayerScript> own = Tess::BCS->ps;
    if (own && own->escaped) return Localize::escape_safe;
    return Localize::T(own && own->team == people && !own->dead ? "You held out" : "You have fallen");
}

// Runs on the master. A new master continues from the room's properties.

void EscapeController::decide() {
    const float left = published_.secondsLeft();
    switch (published_.state()) {
    case preparation:
        if (left <= 0) published_.publish(play, playTime);
        return;
    case play: {
        constexpr float onTheirWay = 2;    // seconds until a returning master has the avatars of all others
        const PlayersTable::Count count = Tess::BCS->count();
        const float unseen = gameTime() - peopleSeenAt_;
        const bool isAwaited = Tess::BCS->mayComeBack(people) && unseen < PlayersTable::patience;
        // Players who got away may leave before the end.
        NetworkRoom& room = *realtime().room();
        if (count.escaped > 0 && !room.properties.contains(awayKey)) room.set({{awayKey, true}});
        const bool survive = count.living[people] > 0 || room.properties.contains(awayKey) || isAwaited;
        if (left <= 0 || (unseen > onTheirWay && !isAwaited)) return published_.publish(over, 0, survive ? people : zombies);
        openGates();
        return sendMonsters();
    }
    default: layOutWeapons(); published_.publish(preparation, preparationTime, PublishedState::none, {{sectionKey, 0}});
    }
}

void EscapeController::openGates() {
    if (!LocalConfig) return;
    const List<Milestones>& sections = LocalConfig->milestones;
    for (size_t i = 1; i < sections.size(); ++i) {
        if (secondsPlayed() < static_cast<float>(sections[i].timeOpenDoors)) break;
        for (const Ref<NewDoorScript>& gate : sections[i].systemDoors) {
            const Ref<ItemPropsScript> item = gate ? gate->get<ItemPropsScript>() : nullptr;
            if (item && item->state != NewDoorScript::open) gate->SystemOpen();
        }
    }
    const int reached = sectionAt(secondsPlayed());
    if (reached > curentCheckPoint) realtime().room()->set({{sectionKey, reached}});
}

// The newest section in which avatars respawn.
int EscapeController::sectionAt(float played) const {
    int reached = 0;
    for (size_t i = 1; LocalConfig && i < LocalConfig->milestones.size(); ++i) {
        if (played >= static_cast<float>(LocalConfig->milestones[i].timeOpenDoors + followsAfter))
            reached = static_cast<int>(i);
    }
    return reached;
}

bool EscapeController::mayOpen(const Object& way) const {
    if (!LocalConfig) return true;
    const float played = secondsPlayed() + PublishedState::lateness;
    return std::ranges::all_of(LocalConfig->milestones, [&](const Milestones& section) {
        const bool isHere = std::ranges::any_of(
            section.systemDoors, [&](const Ref<NewDoorScript>& gate) { return gate && &gate->object() == &way; });
        return !isHere || played >= static_cast<float>(section.timeOpenDoors);
    });
}

// Only a jump leads to the exit before the last gate is open.
bool EscapeController::isAtExit(Pawn& leaving) const {
    const float played = secondsPlayed() + PublishedState::lateness;
    const bool isWayOpen = !LocalConfig || std::ranges::all_of(LocalConfig->milestones, [played](const Milestones& section) {
        return played >= static_cast<float>(section.timeOpenDoors);
    });
    return isWayOpen && TeamControllerBase::isAtExit(leaving);
}

bool EscapeController::lacksWeapons() const {
    return (published_.state() == preparation || published_.state() == play) && guns_.areMissing();
}

bool EscapeController::waitsForMaster() const {
    if (published_.isRefused() || lacksWeapons()) return true;
    const float played = secondsPlayed() - PublishedState::lateness;
    const bool isGateLate = LocalConfig && std::ranges::any_of(LocalConfig->milestones, [&](const Milestones& section) {
                                return played > static_cast<float>(section.timeOpenDoors) &&
                                       std::ranges::any_of(section.systemDoors, [](const Ref<NewDoorScript>& gate) {
                                           return gate && gate->get<ItemPropsScript>()->state == NewDoorScript::closed;
                                       });
                            });
    return published_.state() != over && (isGateLate || published_.secondsLeft() < 0);
}

// Lays out five sets of the map's weapons. Weapons at the same place lie side by side.
void EscapeController::layOutWeapons() const {
    constexpr int sets = 5;
    constexpr float aside = 0.35f;    // metres from the middle of the place
    const Ref<AmmoSpawner> loot = AmmoSpawner::ofMap();
    if (!loot) return;
    for (int set = 0; set < sets; ++set) {
        std::vector<Vector3> places;
        for (const Ref<Object>& place : world().tagged("RespWeapons"))
            places.push_back(place->transform().position() + rotationAbout(up, 360.f * set / sets) * forward * aside);
        tess::layOutWeapons(loot->weapon, places);
    }
}

bool EscapeController::takesMonster(const std::string& kind) const {
    return !Tess::OH->monsterKinds.empty() && kind == Tess::OH->monsterKinds.front().name() &&
           TeamControllerBase::takesMonster(kind);
}

void EscapeController::sendMonsters() {
    constexpr size_t most = 4;
    constexpr float pause = 2, longPause = 14;    // seconds
    if (gameTime() < nextMonster_ || !Tess::OH || Tess::OH->monsterKinds.empty()) return;
    const std::string kind = Tess::OH->monsterKinds.front().name();
    if (!findNetworkTemplate(kind)) return;
    const size_t monsters = world().tagged("Monster").size();    // dead ones will be back
    nextMonster_ = gameTime() + (monsters > most ? longPause : pause);
    if (monsters <= most) Tess::BCS->NO->SpawnMonster(kind, placeFor(zombies).position);
}

// Humans who are alive or have escaped win.
void EscapeController::end() {
    Battle& battle = *Tess::BCS;
    battle.endGameTitle =
        published_.winner() == people ? Localize::winnerTeamText[people] : Localize::BCS_endGame_noSuvivours;
    const Ref<PlayerScript> own = battle.ps;
    EndGame(own && (own->escaped || (own->team == people && !own->dead)));
}

}
