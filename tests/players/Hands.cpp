#include "engine/app/Driver.h"
#include "engine/input/feed.h"
#include "engine/navigation/NavigationMesh.h"
#include "engine/physics/Physics.h"
#include "engine/scene/World.h"
#include "game/ai/botRules.h"
#include "game/core/GameLayer.h"
#include "game/core/Tess.h"
#include "game/player/PlayerScript.h"
#include "game/rules/Battle.h"
#include "game/rules/GameTypeControllerBase.h"
#include "game/server/GameParamsScript.h"

#include <cmath>
#include <cstdio>
#include <map>

namespace tess {

namespace {

constexpr float eyes = 1.5f, chest = 1.1f;    // metres above the feet

Vector3 level(Vector3 v) { return {v.x, 0, v.z}; }

// Plays the own avatar with keys and the mouse alone, as a player at his desk does.
class Hands : public Component {
    COMPONENT(Hands, Component)

public:
    std::optional<Vector3> goal;     // where the avatar walks
    std::optional<Vector3> sight;    // what it looks at
    bool fights = false;             // shoots at opponents in sight
    bool hunts = false;              // goes after them, too

    bool isAt(Vector3 place) const {
        const Vector3 way = place - transform().position();
        return glm::length(level(way)) < 0.7f && std::abs(way.y) < 2;
    }
    float offSight() const;    // degrees
    void rest();
    bool isDead() const { return avatar_->dead; }

protected:
    void created() override { avatar_ = get<PlayerScript>(); }
    void update() override;

private:
    Ref<Pawn> nearestFoe(bool mustBeSeen) const;
    bool sees(const Pawn& pawn) const;
    void turnTo(Vector3 place);
    void walkTo(Vector3 place, bool looksAhead);
    void getUnstuck();
    void shoot(const Pawn& foe);
    void hold(Key key, bool down);
    void tap(Key key);

    Ref<PlayerScript> avatar_;
    std::map<Key, bool> held_;
    std::vector<Vector3> way_;
    float nextWay_ = 0, nextTap_ = 0;    // game times
    Vector3 heldAt_{0};
    float heldSince_ = 0;
};
void Hands::describe(Describe<Hands>&) {}

void Hands::update() {
    if (!avatar_->takesInput()) {
        rest();
        if (avatar_->dead && gameTime() > nextTap_) tap(Key::Mouse0);    // asks for the next life
        return;
    }
    const Ref<Pawn> foe = fights ? nearestFoe(true) : nullptr;
    const Ref<Pawn> prey = hunts ? nearestFoe(false) : nullptr;
    const std::optional<Vector3> there = prey ? prey->transform().position() : goal;
    if (there && !isAt(*there))
        walkTo(*there, !foe && !sight);
    else {
        heldSince_ = gameTime();    // a rest before the next walk is no obstacle
        for (Key key : {Key::W, Key::A, Key::S, Key::D, Key::Space}) hold(key, false);
    }
    if (foe)
        shoot(*foe);
    else {
        hold(Key::Mouse0, false);
        if (sight) turnTo(*sight);
    }
}

void Hands::rest() {
    for (const auto& [key, isDown] : std::map(held_)) hold(key, false);
}

void Hands::hold(Key key, bool down) {
    if (std::exchange(held_[key], down) != down) input::feed::key(key, down);
}

void Hands::tap(Key key) {
    nextTap_ = gameTime() + 0.4f;
    input::feed::key(key, true);
    input::feed::key(key, false);
}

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

float Hands::offSight() const {
    const Ray look = avatar_->getCamRay(false);
    return sight ? angleBetween(look.direction, *sight - look.origin) : 0;
}

void Hands::turnTo(Vector3 place) {
    constexpr float pixelsPerDegree = 75;    // with the slowest mouse
    const Vector3 to = place - avatar_->getCamRay(false).origin;
    const Vector2 wanted(yawOf(to), glm::degrees(std::atan2(to.y, glm::length(level(to)))));
    const Vector2 turn = bots::turn({avatar_->rotationX, avatar_->rotationY}, wanted, frameTime());
    const Vector2 motion = turn * pixelsPerDegree / (Tess::GPS ? Tess::GPS->mouseSens : 10);
    input::feed::mouseMoved(input::pointer().position, motion);
}

// Follows the ground that bots know, or goes straight on if no way leads there.
void Hands::walkTo(Vector3 place, bool looksAhead) {
    const Vector3 here = transform().position();
    if (gameTime() > nextWay_) {
        nextWay_ = gameTime() + 0.5f;
        const Ref<NavigationMesh> ground = NavigationMesh::current();
        way_ = ground && ground->map() ? ground->map()->path(here, place) : std::vector<Vector3>();
        way_.push_back(place);
    }
    while (way_.size() > 1 && glm::length(level(way_.front() - here)) < 0.5f) way_.erase(way_.begin());
    const Vector3 to = level(way_.front() - here);
    if (looksAhead) turnTo(here + to + up * eyes);
    const Vector3 way = transform().directionToLocal(normalized(to));
    constexpr float aside = 0.4f;
    hold(Key::W, way.z > aside);
    hold(Key::S, way.z < -aside);
    hold(Key::D, way.x > aside);
    hold(Key::A, way.x < -aside);
    getUnstuck();
}

// Jumps, and tries to open a door.
void Hands::getUnstuck() {
    if (glm::distance(transform().position(), heldAt_) > 0.5f) {
        heldAt_ = transform().position();
        heldSince_ = gameTime();
    }
    const float stuck = gameTime() - heldSince_;
    hold(Key::Space, std::fmod(stuck, 1.f) > 0.6f);
    if (stuck > 0.5f && gameTime() > nextTap_) tap(Key::F);
    if (std::fmod(stuck, 6.f) > 4) {    // around a corner
        const bool isLeft = std::fmod(stuck, 12.f) < 6;
        hold(isLeft ? Key::A : Key::D, true);
        hold(isLeft ? Key::D : Key::A, false);
    }
}

void Hands::shoot(const Pawn& foe) {
    const Vector3 heart = foe.transform().position() + up * chest;
    turnTo(heart);
    const Ray look = avatar_->getCamRay(false);
    const bool isAimed = angleBetween(look.direction, heart - look.origin) < 4;
    // Single shots need a new press for each.
    hold(Key::Mouse0, isAimed && std::fmod(gameTime(), 0.3f) < 0.2f);
    const int gun = avatar_->currentWeapon;
    if (gun < 0 || gameTime() < nextTap_ || avatar_->rechargingWeapon || avatar_->clips[gun] > 0) return;
    if (avatar_->bullets[gun] > 0 || !avatar_->hasLimitedAmmo())
        tap(Key::R);
    else
        tap(Key::Digit2);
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
