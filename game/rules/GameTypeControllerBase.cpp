#include "game/rules/GameTypeControllerBase.h"

#include "engine/base/Random.h"
#include "engine/net/Realtime.h"
#include "engine/scene/World.h"
#include "game/core/Tess.h"
#include "game/core/gameTypes.h"
#include "game/rules/Battle.h"
#include "game/rules/BattleListener.h"
#include "game/rules/DamageMessage.h"
#include "game/rules/Pawn.h"

#include <algorithm>
#include <limits>
#include <utility>

namespace tess {

namespace {

Name placesOf(int team) {
    constexpr const char* tags[] = {"RespawnRed", "RespawnBlue", "RespawnGreen", "RespawnYellow"};
    return team >= 0 && team < 4 ? tags[team] : "Respawn";
}

}

GameTypeControllerBase& rules() {
    static auto& ofNoBattle = *new GameTypeControllerBase;
    GameTypeControllerBase* running = Tess::BCS ? Tess::BCS->gameTypeController.get() : nullptr;
    return running ? *running : ofNoBattle;
}

void GameTypeControllerBase::describe(Describe<GameTypeControllerBase>& rules) {
    rules.field("syncStart", &GameTypeControllerBase::syncStart);
}

void GameTypeControllerBase::created() { Initialize(); }

const GameTypeTraits& GameTypeControllerBase::traits() const {
    return traitsOf(Tess::BCS ? Tess::BCS->gameType : GameType::none);
}

bool GameTypeControllerBase::takesMonster(const std::string&) const {
    return traits().hasMonsters && Pawn::livingMonsters().size() < monsterLimit();
}

size_t GameTypeControllerBase::monsterLimit() const {
    constexpr size_t forEachPlayer = 10, more = 20;
    return forEachPlayer * realtime().players().size() + more;
}

// Answers

SpawnPlace GameTypeControllerBase::placeFor(int team) const { return freePlace(spawnPlacesOf(team), team); }

std::vector<Ref<Object>> GameTypeControllerBase::spawnPlacesOf(int team) {
    std::vector<Ref<Object>> places;
    if (rules().traits().mode == GameMode::teams) places = world().tagged(placesOf(team));
    return places.empty() ? world().tagged("Respawn") : places;
}

// With zombies, the mode itself decides when the dead return.
bool GameTypeControllerBase::returnsByItself() const { return _canRespawn && !traits().hasZombies; }

// A bot returns only in modes that override this.
std::optional<int> GameTypeControllerBase::teamOfNextLife(const Pawn& dead) const {
    if (dead.bot || !returnsByItself()) return {};
    return dead.team;
}

// The dead may have to become zombies, or to wait for the next round, so a lost connection gives them no new life.
Comeback GameTypeControllerBase::comebackOf(bool wasDead) const {
    if (!wasDead) return Comeback::goesOn;
    return traits().hasZombies || !letsReturn() ? Comeback::staysDead : Comeback::begins;
}

bool GameTypeControllerBase::areMates(int team, int other) const {
    return team == other && (traits().mode != GameMode::shooter || traits().choosesSides);
}

bool GameTypeControllerBase::spares(const DamageMessage& hit, int victim, int team) const {
    const bool isByOwnTurret = hit.id_killer == victim && hit.weaponType == WeaponType::Bot;
    return isByOwnTurret || (traits().mode == GameMode::cooperative && hit.id_killer >= 1) ||
           (traits().sparesMates && hit.team == team);
}

bool GameTypeControllerBase::countsShots() const { return !Tess::BCS || !Tess::BCS->tutorialGO; }

Name GameTypeControllerBase::protectedPlaces(int team) const {
    if (traits().mode == GameMode::cooperative) return {};
    return traits().mode == GameMode::teams ? placesOf(team == 0 ? 0 : 1) : Name("Respawn");
}

int GameTypeControllerBase::leadingSide() const {
    const List<int>& scores = Tess::BCS->teamScore;
    return scores[0] == scores[1] ? -1 : scores[0] > scores[1] ? 0 : 1;
}

// News for the player

void GameTypeControllerBase::giveOrder(const std::string& order) {
    if (std::exchange(givenOrder_, order) != order) tellBattle(&BattleListener::orderGiven, order);
}

int GameTypeControllerBase::CalcGameStats() const { return Tess::BCS ? Tess::BCS->ownPoints() : 0; }

void GameTypeControllerBase::DisplayPoints() const {
    std::vector<Vector3> places;
    for (const Ref<Object>& place : Tess::BCS->playersRIP) {
        if (place) places.push_back(place->transform().position());
    }
    tellBattle(&BattleListener::placesMarked, places);
}

Vector3 GameTypeControllerBase::respawnPlace() const {
    struct Place {
        Vector3 position;
        float distance;    // to the nearest living player
    };
    std::vector<Place> places;
    const std::vector<Vector3> living = Tess::BCS->placesOfLiving();
    for (const Ref<Object>& point : world().tagged("Respawn")) {
        Place place{point->transform().position(), std::numeric_limits<float>::max()};
        for (Vector3 other : living) place.distance = std::min(place.distance, glm::distance(place.position, other));
        places.push_back(place);
    }
    if (places.empty()) return anywhere;
    std::sort(places.begin(), places.end(), [](const Place& a, const Place& b) { return a.distance < b.distance; });
    int count = static_cast<int>(places.size());
    return places[randomInt(std::max(0, count - 2), count)].position;
}

}
