#include "engine/app/Driver.h"
#include "engine/base/Random.h"
#include "engine/input/Input.h"
#include "engine/input/feed.h"
#include "engine/navigation/NavigationMesh.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/scene/World.h"
#include "game/ai/botRules.h"
#include "game/catalogue/WeaponParamsObj.h"
#include "game/core/GameLayer.h"
#include "game/core/Tess.h"
#include "game/mapobjects/SwingingDoor.h"
#include "game/player/HidePlace.h"
#include "game/player/PlayerScript.h"
#include "game/rules/Battle.h"
#include "game/rules/GameTypeControllerBase.h"
#include "game/server/GameParamsScript.h"
#include "game/world/ItemPropsScript.h"

#include <cmath>
#include <cstdio>
#include <map>

namespace tess {

namespace {

constexpr float eyes = 1.5f, chest = 1.1f;    // metres above the feet
constexpr float pause = 0.4f;                 // seconds between two taps on keys

Vector3 level(Vector3 v) { return {v.x, 0, v.z}; }

// Plays the own avatar with keys and the mouse alone, as a player at his desk does.
class Hands : public Component {
    COMPONENT(Hands, Component)

public:
    std::optional<Vector3> goal;     // where the avatar walks
    std::optional<Vector3> sight;    // what it looks at
    bool fights = false;             // shoots at opponents in sight
    bool hunts = false;              // goes after them, too

    bool isAt(Vector3 place, float reach = 0.7f) const {
        const Vector3 way = place - transform().position();
        return glm::length(level(way)) < reach && std::abs(way.y) < 2;
    }
    float offSight() const;    // degrees
    void rest();

protected:
    void created() override { avatar_ = get<PlayerScript>(); }
    void update() override;

private:
    Ref<Pawn> nearestFoe(bool mustBeSeen) const;
    bool sees(const Pawn& pawn) const;
    float offView(Vector3 place) const;    // degrees
    void turnTo(Vector3 place);
    void shoot(const Pawn& foe);
    bool holdsGun() const;
    void keepDistance(const Pawn& foe);

    void walkTo(Vector3 place, bool looksAhead);
    Vector3 nextCorner(Vector3 place) const;
    void run(Vector3 way, bool sprints);
    void stand();
    void getUnstuck(Vector3 way);
    void openDoor(Vector3 way);

    void hold(Key key, bool down);
    void tap(Key key);

    Ref<PlayerScript> avatar_;
    std::map<Key, bool> held_;
    Vector3 lastStep_{0}, detour_{0};                     // a place; a direction
    float nextTap_ = 0, stepped_ = 0, detourEnds_ = 0;    // game times
};
void Hands::describe(Describe<Hands>&) {}

void Hands::update() {
    if (!avatar_->takesInput()) {
        rest();
        const bool isOn = input::mouseCaptured();    // a click behind the results would press their buttons
        if (avatar_->dead && isOn && gameTime() > nextTap_) tap(Key::Mouse0);    // asks for the next life
        return;
    }
    const Ref<Pawn> foe = fights ? nearestFoe(true) : nullptr;
    const Ref<Pawn> prey = hunts ? nearestFoe(false) : nullptr;
    const std::optional<Vector3> there = prey ? prey->transform().position() : goal;
    if (foe && prey && holdsGun())
        keepDistance(*foe);
    else if (there && !isAt(*there))
        walkTo(*there, !foe && !sight);
    else
        stand();
    if (foe) return shoot(*foe);
    hold(Key::Mouse0, false);
    if (sight) turnTo(*sight);
}

// Keys

void Hands::rest() {
    for (const auto& [key, isDown] : std::map(held_)) hold(key, false);
}

void Hands::hold(Key key, bool down) {
    if (std::exchange(held_[key], down) != down) input::feed::key(key, down);
}

void Hands::tap(Key key) {
    nextTap_ = gameTime() + pause;
    input::feed::key(key, true);
    input::feed::key(key, false);
}

// Looking and shooting

bool Hands::sees(const Pawn& pawn) const {
    const Vector3 from = transform().position() + up * eyes, to = pawn.transform().position() + up * chest - from;
    return !physics::raycast(from, to, std::max(0.f, glm::length(to) - 0.8f), GameLayerMask::solid);
}

Ref<Pawn> Hands::nearestFoe(bool mustBeSeen) const {
    std::vector<Ref<Pawn>> others = Pawn::livingMonsters();
    for (const PlayerInfo& row : Tess::BCS->playersInfo) others.push_back(row.ps);
    Ref<Pawn> found;
    float nearest = mustBeSeen ? 40 : 1000;
    for (const Ref<Pawn>& other : others) {
        if (!other || other == avatar_ || other->presence() != Presence::living) continue;
        const Ref<ArmedPawn> armed = other.as<ArmedPawn>();
        if ((armed && armed->isHide) || rules().areMates(avatar_->team, other->getTeam())) continue;
        const float distance = glm::distance(other->transform().position(), transform().position());
        if (distance >= nearest || (mustBeSeen && !sees(*other))) continue;
        nearest = distance;
        found = other;
    }
    return found;
}

float Hands::offView(Vector3 place) const {
    const Ray look = avatar_->getCamRay(false);
    return angleBetween(look.direction, place - look.origin);
}

float Hands::offSight() const { return sight ? offView(*sight) : 0; }

void Hands::turnTo(Vector3 place) {
    constexpr float pixelsPerDegree = 75;    // with the slowest mouse
    const Vector3 to = place - avatar_->getCamRay(false).origin;
    const Vector2 wanted(yawOf(to), glm::degrees(std::atan2(to.y, glm::length(level(to)))));
    const Vector2 turn = bots::turn({avatar_->rotationX, avatar_->rotationY}, wanted, frameTime());
    const Vector2 motion = turn * pixelsPerDegree / (Tess::GPS ? Tess::GPS->mouseSens : 10);
    input::feed::mouseMoved(input::pointer().position, motion);
}

void Hands::shoot(const Pawn& foe) {
    const Vector3 heart = foe.transform().position() + up * chest;
    turnTo(heart);
    // Single shots need a new press for each.
    hold(Key::Mouse0, offView(heart) < 4 && std::fmod(gameTime(), 0.3f) < 0.2f);
    const int gun = avatar_->currentWeapon;
    if (gun < 0 || gameTime() < nextTap_ || avatar_->rechargingWeapon || avatar_->clips[gun] > 0) return;
    if (avatar_->bullets[gun] > 0 || !avatar_->hasLimitedAmmo()) return tap(Key::R);
    input::feed::wheel(-1);    // the next weapon
    nextTap_ = gameTime() + pause;
}

bool Hands::holdsGun() const {
    const WeaponParamsObj* weapon = avatar_->currentWeaponParams();
    return weapon && weapon->weaponGroup != WeaponGroup::melee;
}

void Hands::keepDistance(const Pawn& foe) {
    constexpr float nearest = 5, farthest = 12;    // metres
    const Vector3 place = foe.transform().position(), away = level(transform().position() - place);
    if (glm::length(away) > farthest)
        walkTo(place, false);
    else if (glm::length(away) < nearest)
        run(normalized(away), false);
    else
        stand();
}

// Walking

void Hands::walkTo(Vector3 place, bool looksAhead) {
    constexpr float straight = 3;    // metres without a corner
    const Vector3 to = level(nextCorner(place) - transform().position());
    const Vector3 way = detourEnds_ > gameTime() ? detour_ : normalized(to);
    if (looksAhead) turnTo(avatar_->getCamRay(false).origin + way);
    run(way, looksAhead && glm::length(to) > straight);
    getUnstuck(way);
}

// Of the way over the ground that bots know. The avatar and the place may both stand some steps beside that ground.
Vector3 Hands::nextCorner(Vector3 place) const {
    constexpr float beside = 4, passed = 0.1f;
    const Vector3 here = transform().position();
    const Ref<NavigationMesh> ground = NavigationMesh::current();
    if (!ground || !ground->map()) return place;
    const NavigationMap& map = *ground->map();
    for (Vector3 corner : map.path(map.nearest(here, beside).value_or(here), map.nearest(place, beside).value_or(place))) {
        if (!isAt(corner, passed)) return corner;
    }
    return place;
}

void Hands::run(Vector3 way, bool sprints) {
    constexpr float aside = 0.4f, almost = 0.95f;
    way = transform().directionToLocal(way);
    hold(Key::W, way.z > aside);
    hold(Key::S, way.z < -aside);
    hold(Key::D, way.x > aside);
    hold(Key::A, way.x < -aside);
    hold(Key::LeftShift, sprints && way.z > almost);
    hold(Key::Space, avatar_->typePhys == CubePhys::water);
}

void Hands::stand() {
    stepped_ = gameTime();
    for (Key key : {Key::W, Key::A, Key::S, Key::D, Key::LeftShift, Key::Space}) hold(key, false);
}

// Opens a door, jumps, and at last tries another direction.
void Hands::getUnstuck(Vector3 way) {
    constexpr float step = 0.5f, patience = 1.5f;    // metres, seconds
    if (glm::distance(level(transform().position()), lastStep_) > step) {
        lastStep_ = level(transform().position());
        stepped_ = gameTime();
    }
    const float stuck = gameTime() - stepped_;
    if (stuck > 0.2f) openDoor(way);
    if (stuck > 0.4f) hold(Key::Space, std::fmod(stuck, 0.5f) < 0.4f);
    if (stuck < patience || detourEnds_ > gameTime()) return;
    detour_ = rotationAbout(up, randomFloat(0, 360)) * forward;
    detourEnds_ = gameTime() + randomFloat(0.3f, 2);
}

void Hands::openDoor(Vector3 way) {
    constexpr float reach = 1.5f;
    const auto ahead = physics::raycast(avatar_->getCamRay(false).origin, way, reach, GameLayerMask::items);
    if (!ahead || gameTime() < nextTap_) return;
    const Object& leaf = ahead->collider->object();
    const Ref<ItemPropsScript> item = leaf.getInParents<ItemPropsScript>();
    const Ref<SwingingDoor> door = leaf.getInParents<SwingingDoor>();
    if (!item || !item->canActivate || (door && door->isOpen()) || leaf.getInParents<HidePlace>()) return;
    if (offView(ahead->point) < 10) tap(Key::F);
}

Hands& hands() {
    const Ref<PlayerScript> own = Tess::BCS ? Tess::BCS->ps : nullptr;
    if (!own) throw std::runtime_error("there is no avatar");
    const Ref<Hands> found = own->get<Hands>();
    return found ? *found : own->object().add<Hands>();
}

Vector3 placeIn(std::string& text) {
    Vector3 place;
    const std::string word = takeWord(text);
    if (std::sscanf(word.c_str(), "%f,%f,%f", &place.x, &place.y, &place.z) != 3)
        throw std::invalid_argument("this is no place: \"" + word + '"');
    return place;
}

float secondsIn(const std::string& text, float usual) { return text.empty() ? usual : std::stof(text); }

// "walk X,Y,Z [SECONDS]" leads the own avatar there on foot.
Routine walk(std::string text, std::string& answer) {
    const Vector3 place = placeIn(text);
    const float end = gameTime() + secondsIn(text, 60);
    Ref<Hands> player = hands();
    player->goal = place;
    while (player && !player->isAt(place) && gameTime() < end) co_await nextFrame();
    if (!player) throw std::runtime_error("the avatar is gone");
    player->goal = {};
    const Vector3 here = player->transform().position();
    char said[80];
    std::snprintf(said, sizeof said, "%.1f %.1f %.1f", here.x, here.y, here.z);
    answer = said;
    if (!player->isAt(place)) throw std::runtime_error("the avatar only gets to " + answer);
}

// "face X,Y,Z" turns the mouse until the place is under the crosshair.
Routine face(std::string text, std::string&) {
    Ref<Hands> player = hands();
    player->sight = placeIn(text);
    const float end = gameTime() + 5;
    while (player && player->offSight() > 1 && gameTime() < end) co_await nextFrame();
    if (!player) throw std::runtime_error("the avatar is gone");
    const float off = player->offSight();
    player->sight = {};
    if (off > 1) throw std::runtime_error("the avatar still looks " + std::to_string(off) + " degrees past it");
}

// "fight true" shoots at all opponents in sight from now on, also during a walk.
Routine fight(std::string text, std::string&) {
    hands().fights = text != "false";
    co_return;
}

// "hunt SECONDS" goes after the nearest opponents and shoots at them.
Routine hunt(std::string text, std::string&) {
    const float end = gameTime() + secondsIn(text, 30);
    Ref<Hands> player = hands();
    player->hunts = player->fights = true;
    while (player && gameTime() < end) co_await nextFrame();
    if (!player) throw std::runtime_error("the avatar is gone");
    player->hunts = player->fights = false;
    player->rest();
}

struct Commands {
    Commands() {
        Driver::add("walk", walk);
        Driver::add("face", face);
        Driver::add("fight", fight);
        Driver::add("hunt", hunt);
    }
} commands;

}

}
