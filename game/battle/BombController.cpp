#include "game/battle/BombController.h"

#include "engine/base/Random.h"
#include "engine/base/format.h"
#include "engine/net/Realtime.h"
#include "engine/scene/World.h"
#include "game/battle/BombScript.h"
#include "game/battle/WeaponBomb.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/net/NetworkObjectScript.h"
#include "game/net/RoundEnd.h"
#include "game/player/Conduct.h"
#include "game/player/PlayerScript.h"
#include "game/referee/delays.h"
#include "game/rules/Battle.h"
#include "game/rules/BattleListener.h"
#include "game/server/ResourceManager.h"

#include <algorithm>

namespace tess {

using GameProcess = Battle::GameProcess;

namespace {

enum Side { red = 0, blue = 1 };
constexpr const char* burdenKey = "@bomb";     // property of a player
constexpr const char* roundKey = "round";      // of the room
constexpr const char* bearerKey = "bearer";    // of the room: the avatar that has got the bomb
constexpr float siteRadius = 2;                // metres

int currentRound() { return realtime().room() ? realtime().room()->properties[roundKey].as<int>(0) : 0; }

}

void BombController::describe(Describe<BombController>& rules) {
    rules.field("process", &BombController::process).method("BombPlanted", &BombController::BombPlanted);
}

void BombController::Initialize() {
    TeamControllerBase::Initialize();
    bombPlant = world().tagged("BombPlant");
    _canRespawn = false;
}

// Place of the bomb

bool BombController::canPlant(Vector3 position) const {
    return Tess::BCS->gameProcess == GameProcess::game && !bomb(true) && isSite(position);
}

bool BombController::isSite(Vector3 position, float slack) const {
    return std::ranges::any_of(bombPlant, [&](const Ref<Object>& site) {
        return glm::distance(site->transform().position(), position) < siteRadius + slack;
    });
}

bool BombController::canDisarm(const BombScript& bomb, const PlayerScript& avatar) { return bomb.CanActivate(avatar); }

Ref<BombScript> BombController::bomb(bool planted) const {
    for (const Ref<BombScript>& each : world().all<BombScript>()) {
        if (each->activated == planted && (each->armed || !planted)) return each;
    }
    return {};
}

bool BombController::carriesBomb(const PlayerScript& avatar) {
    const Ref<NetworkPlayer> player = avatar.player();
    return player && player->properties[burdenKey].as<bool>(false);
}

// A changed client can claim the bomb. Nobody else has it while it lies on the ground, or while the avatar that has got it last still
// has it.
bool BombController::mayHaveBomb(const PlayerScript& avatar, const BombScript* besides) {
    const Ref<NetworkRoom> room = realtime().room();
    const Ref<PlayerScript> bearer = room ? PlayerScript::FromId(room->properties[bearerKey].as<int>(0)) : nullptr;
    const bool isElsewhere =
        bearer && bearer.get() != &avatar && bearer->presence() == Presence::living && carriesBomb(*bearer);
    const bool lies = std::ranges::any_of(world().all<BombScript>(), [besides](const Ref<BombScript>& each) {
        return each.get() != besides && !each->activated;
    });
    return carriesBomb(avatar) && !isElsewhere && !lies;
}

void BombController::noteBearer(const PlayerScript& avatar) {
    const Ref<NetworkRoom> room = realtime().room();
    if (room && realtime().player().isMaster()) room->set({{bearerKey, avatar.onlineId}});
}

Ref<PlayerScript> BombController::carrier() const {
    Ref<PlayerScript> first;
    for (const PlayerInfo& row : Tess::BCS->playersInfo) {
        const bool carries = row.ps && row.ps->team == red && carriesBomb(*row.ps);
        if (!carries || row.ps->presence() != Presence::living) continue;
        if (!first || row.ps->onlineId < first->onlineId) first = row.ps;
    }
    return first;
}

// Two players can pick the bomb up at the same moment. The one with the higher network id drops it once both know. A changed client
// can claim to have the bomb, so its avatar must stand there, and the bomb must have lain on the ground a moment ago.
void BombController::keepOneBomb() {
    constexpr float newsTakes = 1, sameMoment = 5, arm = 2;    // seconds, metres
    const Ref<PlayerScript> own = Tess::BCS->ps, bearer = carrier();
    const bool hasBomb = own && own->hasWeapon(BOMB_ID);
    if (!hasBomb && bomb(false)) layAt_ = gameTime();
    const bool isRace = hasBomb && gameTime() < layAt_ + sameMoment;
    const bool isSecond = isRace && bearer && bearer != own && wasNear(*bearer, own->transform().position(), arm);
    if (!isSecond)
        aloneUntil_ = gameTime();
    else if (gameTime() - aloneUntil_ > newsTakes)
        own->RemoveWeapon(BOMB_ID);
}

// Each client publishes whether its avatar carries the bomb, so late joiners and the next master know.
void BombController::tellBurden() const {
    const Ref<PlayerScript> own = Tess::BCS->ps;
    const bool carries = own && !own->dead && own->hasWeapon(BOMB_ID);
    NetworkPlayer& player = realtime().player();
    if (carries != player.properties[burdenKey].as<bool>(false)) player.set({{burdenKey, carries}});
}

// A carrier who dies drops the bomb, and his mates can pick it up.
bool BombController::DropStuff(PlayerScript& avatar, const std::map<int, int>&) {
    if (avatar.team == blue || !avatar.hasWeapon(BOMB_ID)) return false;
    const Asset<Template> held = Tess::RM().charWeaponsGO[BOMB_ID];
    const Ref<WeaponBomb> weapon = held ? held->root().get<WeaponBomb>() : nullptr;
    if (weapon) weapon->layDown(avatar.transform().position() + up * 0.5f, std::vector<Value>{false});
    return false;
}

// When a carrier falls or plants the bomb while his line is silent, no other client hears of it. The property that the room has
// kept still names him, so he has the bomb again, or drops it.
void BombController::PlayerSpawned(PlayerScript& avatar) {
    const bool isCarrier = realtime().player().properties[burdenKey].as<bool>(false) && round_ == currentRound();
    if (!avatar.isOwn() || !isCarrier || avatar.hasWeapon(BOMB_ID) || bomb(true) || bomb(false)) return;
    avatar.GetNewWeapon(BOMB_ID, 1, -1);
    if (avatar.dead) DropStuff(avatar, {});
}

// After a reconnect in the same round, a dead avatar stays dead.
Comeback BombController::comebackOf(bool wasDead) const {
    return round_ != currentRound() ? Comeback::begins : TeamControllerBase::comebackOf(wasDead);
}

// News of the bomb

void BombController::BombPlanted() {
    if (!bomb(true) || _bombPlantedCnt++ > 0) return;    // each client shows it once
    tellBattle(&BattleListener::messageOf, static_cast<int>(red), Localize::bombPlanted, 10.f);
}

void BombController::BombDisarm() {
    bombsEnd_ = Localize::bombDisarmed;
    tellBattle(&BattleListener::messageOf, static_cast<int>(blue), Localize::bombDisarmed, 5.f);
    if (!realtime().player().isMaster()) return;
    endRound(blueHasWon);
    tellBattle(&BattleListener::messageOf, static_cast<int>(blue), bombsEnd_ + ". " + Localize::BCS_blue_win, 10.f);
}

void BombController::BombExplode() {
    bombsEnd_ = Localize::T("The bomb went off");
    if (realtime().player().isMaster()) endRound(redHasWon);
}

// The next round removes the bombs of the last one.
void BombController::bombTaken(bool isDisputed) {
    const bool isOn = Tess::BCS->gameProcess == GameProcess::game && !Tess::BCS->isReconnecting && !masterBeginsLives();
    if (isOn && bombsEnd_.empty() && !(isDisputed && disputes_.take(1, gameTime()))) thief_ = master_;
}

// Clients that see no other reason know that the time has run out.
std::string BombController::reasonOfRoundEnd(int how) const {
    if (!bombsEnd_.empty()) return bombsEnd_;
    const PlayersTable::Count count = Tess::BCS->count();
    if (how == redHasWon) return count.isWipedOut(blue) ? Localize::T("Blue has fallen") : "";
    return count.isWipedOut(red) ? Localize::T("Red has fallen") : Localize::BCS_endGame_timeout;
}

// Frame

void BombController::update() {
    keepOneBomb();
    tellBurden();
    if (!Tess::BCS->isReconnecting) round_ = currentRound();
    if (Tess::BCS->gameProcess == GameProcess::restart) tellBattle(&BattleListener::timeLeft, BattleListener::notBegun);
    if (Tess::BCS->gameProcess != GameProcess::game) return give({}, "");
    watchRound();
    if (isDecided()) return finish();
    showClock();
    tellOrders();
    if (realtime().player().isMaster()) judge();
}

bool BombController::isDecided() const {
    return std::ranges::any_of(Tess::BCS->teamScore, [](int score) { return score >= WINSCORE; });
}

void BombController::showClock() const {
    if (const Ref<BombScript> planted = bomb(true))
        tellBattle(&BattleListener::fuseBurns, static_cast<int>(planted->fuseLeft()));
    else
        Tess::BCS->showTimer();
}

// All clients know what the master's decisions are based on.
void BombController::watchRound() {
    if (carrier() || bomb(true) || bomb(false)) bombSeenAt_ = gameTime();
    const Ref<NetworkRoom> room = realtime().room();
    const int master = room && room->master() ? room->master()->number() : 0;
    if (std::exchange(master_, master) != master) masterSince_ = gameTime();
}

// After a stall, clients disagree about who is still there. Then they follow the master, since a refused end would split the room.
// But he can't end a round each time that his side would lose it.
bool BombController::mayRestart() {
    constexpr float takesOver = 10;    // seconds
    const Ref<NetworkRoom> room = realtime().room();
    const bool hasNewMaster =
        !room || !room->master() || room->master()->number() != master_ || gameTime() < masterSince_ + takesOver;
    return hasNewMaster || hasWon(red) || hasWon(blue) || isBombGone() || doubts_.take(1, gameTime());
}

bool BombController::takeScore(int team) {
    return (team == red || team == blue) && hasWon(team) && scores_.take(1, gameTime());
}

// A round that the master ends gives a point only if this client has seen the reason, too. A client that has missed the reason is
// told the score at the beginning of the next round.
bool BombController::hasWon(int team) const {
    constexpr float clocksDiffer = 10;    // seconds
    const PlayersTable::Count count = Tess::BCS->count();
    const bool isTime = realTime() + clocksDiffer > static_cast<float>(Tess::BCS->gameEndTime);
    return !bombsEnd_.empty() || count.living[team == red ? blue : red] == 0 || (team == blue && isTime);
}

// The master begins the lives of a round. A stall of his line delays them.
bool BombController::masterBeginsLives() const {
    return Tess::BCS->gameProcess == GameProcess::restart || gameTime() < begunAt_ + delays::longestSilence;
}

bool BombController::waitsForMaster() const {
    const PlayersTable::Count count = Tess::BCS->count();
    const bool isOver = count.isWipedOut(red) || count.isWipedOut(blue) || Tess::BCS->isTimeOver();
    const bool isMissing = count.living[red] > 0 && !carrier() && !bomb(false);
    const bool isThief = thief_ != 0 && thief_ == master_;
    return isThief || (Tess::BCS->gameProcess == GameProcess::game && !bomb(true) && (isOver || isMissing));
}

// Master

void BombController::judge() {
    // While this line stalls, all others seem to be lost.
    if (Tess::BCS->NO && Tess::BCS->NO->isBehind() && gameTime() < bothStoodAt_ + delays::longestStall) return;
    const PlayersTable::Count count = Tess::BCS->count();
    auto plays = [&](size_t side) { return count.living[side] + count.dead[side] > 0; };
    const bool isPlanted = static_cast<bool>(bomb(true));
    // A planted bomb decides the round.
    const auto isThere = [&](size_t side) { return plays(side) || Tess::BCS->mayComeBack(static_cast<int>(side)); };
    if (Tess::BCS->isTimeOver() && !isPlanted) return endRound(isThere(red) && isThere(blue) ? blueHasWon : withoutWinner);
    giveBomb();
    if (isBombGone()) return endRound(bombIsGone);
    constexpr float sameMoment = 0.5f;    // seconds in which the last of both sides can fall together
    const bool redIsOut = count.isWipedOut(red), blueIsOut = count.isWipedOut(blue);
    // The dead needn't wait for a round without opponents.
    const bool isIdle = plays(red) != plays(blue) && count.dead[red] + count.dead[blue] > 0;
    if (!redIsOut && !blueIsOut && !isIdle) bothStoodAt_ = gameTime();
    const auto isAwaited = [&](int side) {
        return count.living[static_cast<size_t>(side)] == 0 && Tess::BCS->mayComeBack(side);
    };
    const float wait = isAwaited(red) || isAwaited(blue) ? PlayersTable::patience : sameMoment;
    if (gameTime() - bothStoodAt_ < wait) return;
    if (isPlanted && blueIsOut) return endRound(redHasWon);    // nobody can disarm the bomb any more
    if (redIsOut && plays(blue)) {
        if (!isPlanted) endRound(blueHasWon);
    } else if (blueIsOut && plays(red)) {
        endRound(redHasWon);
    } else if (redIsOut || blueIsOut || isIdle) {
        endRound(withoutWinner);
    }
}

// Gives the bomb to a random attacker: each is skipped with probability 1/2, and the next frame tries again. A player whose line
// is silent begins a life, too, but may never come back for the bomb.
void BombController::giveBomb() {
    if (process != BombProcess::start) return;
    for (const PlayerInfo& row : Tess::BCS->playersInfo) {
        if (!row.ps || row.ps->team != red || row.ps->presence() != Presence::living || randomInt(0, 2) == 0) continue;
        if (!row.ps->runsHere() && row.ps->lateness() > delays::roundTrip) continue;
        row.ps->GiveLotOfDrop({{InventarType::weapons, BOMB_ID}});
        process = BombProcess::game;
        return noteBearer(*row.ps);
    }
}

// True when the bomb has disappeared because its carrier, or the player who planted it, has left the room.
bool BombController::isBombGone() const {
    constexpr float onItsWay = 3;    // seconds between drop and pick-up
    const float wait = Tess::BCS->mayComeBack(red) ? PlayersTable::patience : onItsWay;
    return bombSeenAt_ > 0 && gameTime() - bombSeenAt_ > wait;
}

void BombController::endRound(int how) {
    if (Tess::BCS->gameProcess != GameProcess::game) return;
    if (how == redHasWon || how == blueHasWon) Tess::BCS->NO->ChangeTeamScore(1, how == redHasWon ? red : blue);
    Tess::BCS->NO->RoundRestart(how);
}

void BombController::becameMaster() { endRound(masterHasLeft); }

// Next round

Routine BombController::_EndRoundAndRestart() {
    co_await seconds(5);
    Battle& battle = *Tess::BCS;
    // Players who still choose their side begin later. A reconnecting player has no avatar for a moment, but plays on.
    const bool plays = battle.ps || battle.isSpectator() || battle.isReconnecting;
    battle.gameProcess = plays ? GameProcess::game : GameProcess::start;
    process = BombProcess::start;
    begunAt_ = bothStoodAt_ = gameTime();
    bombSeenAt_ = 0;
    _bombPlantedCnt = 0;
    bombsEnd_.clear();
    battle.restartClock();
    if (isDecided()) co_return;
    if (realtime().player().isMaster())
        RespawnAll();
    else if (battle.NO)          // without a hub the client reconnects, and asks after that
        battle.NO->CatchUp();    // asks until the master has begun the round, too
}

void BombController::RespawnAll() {
    if (Ref<NetworkRoom> room = realtime().room()) room->set({{roundKey, currentRound() + 1}});
    for (const PlayerInfo& row : List(Tess::BCS->playersInfo)) {    // a copy, since a new life builds the table anew
        if (row.ps) row.ps->SurvivalRespawn(placeFor(row.ps->team).position);
    }
    for (const Ref<BombScript>& each : world().all<BombScript>()) each->Remove();
}

// Tells the player his next goal and its place.

void BombController::tellOrders() {
    const Ref<PlayerScript> own = Tess::BCS->ps;
    const bool hasBomb = own && !own->dead && own->hasWeapon(BOMB_ID);
    const Ref<PlayerScript> bearer = hasBomb ? own : carrier();
    if (!own) return;
    const Ref<BombScript> planted = bomb(true), lying = bomb(false);
    std::vector<Vector3> places;
    std::string order;
    auto mark = [&](const Ref<Object>& thing, float height) {
        places.push_back(thing->transform().position() + up * height);
    };
    auto markSites = [&] {
        for (const Ref<Object>& site : bombPlant) mark(site, 1.5f);
    };
    if (planted) {
        mark(planted->owner(), 1);
        order = own->team == red ? Localize::bomb_guard : Localize::bomb_disarm;
    } else if (own->team != red) {
        markSites();
        order = Localize::bomb_defend;
    } else if (bearer == own) {
        const bool isThere = canPlant(own->transform().position());
        if (!isThere) markSites();
        const bool isInHand = own->currentWeapon == BOMB_ID;
        order = !isThere   ? Localize::bomb_plant
                : isInHand ? Localize::bomb_hold_fire
                           : Localize::T("Take the bomb from slot 3");
    } else if (bearer) {
        mark(bearer->owner(), 2.4f);
        order = formatText(Localize::bomb_cover, bearer->playerName);
    } else if (lying) {
        mark(lying->owner(), 1);
        order = Localize::bomb_pick_up;
    }
    if (own->dead) order = Localize::bomb_next_round;
    give(places, order);
}

void BombController::give(const std::vector<Vector3>& places, const std::string& order) {
    tellBattle(&BattleListener::placesMarked, places);
    giveOrder(order);
}

}
