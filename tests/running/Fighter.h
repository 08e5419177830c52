#pragma once

#include "game/core/GameType.h"
#include "tests/net/Proxy.h"
#include "tests/running/RunningGame.h"
#include "tests/services/ServerProcess.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <functional>
#include <future>
#include <memory>
#include <sstream>
#include <utility>
#include <vector>

namespace tess::fight {

inline const std::string battle = "get Battle:BattleControllerScript.";
inline const std::string withHands = "tessora-players";    // the game with the commands of tests/players

// A player with a game of his own. Each function that begins with "await" ends the test when nothing happens.
class Player {
public:
    // Signs in as a guest. The player's line to the server can be cut, silenced and delayed.
    Player(const ServerProcess& server, const std::string& name, double delay = 0)
        : line(std::make_unique<Proxy>(server.port())),
          owned_(std::make_unique<RunningGame>(
              "Entry", std::vector<std::string>{"--server", line->address(), "--settings", (server.folder / name).string()},
              withHands)),
          game(*owned_) {
        line->setDelay(delay);
        signIn();
    }
    // Takes over a game that is on its way to the home page already, or in a battle.
    explicit Player(std::unique_ptr<DrivenGame> running) : owned_(std::move(running)), game(*owned_) {}

    // Presses the button for guests, unless the game remembers the player.
    void signIn() {
        soon([&] { return game.ask("click guest") == "ok" || game.ask("get home:object.active") == "ok true"; }, 30);
    }

    // Ways into a battle and out of it

    void search(GameType type, int map = 1) {
        goHome();
        game.say("set Profile:GameParamsScript.glory 100");
        game.say("call UI QuickPlayType " + std::to_string(static_cast<int>(type)) + ' ' + std::to_string(map) + " false");
    }
    void play() { search(GameType::shooter); }    // everybody for himself, in Yard
    void arrive(int players) {
        game.say("until Player(copy)[" + std::to_string(players) + "]:PlayerScript.initialized true 30");
        findOwn();
    }
    // Looks the own avatar up again. After a reconnect, the new avatar can have another number.
    const std::string& findOwn() {
        for (int i = 1; i <= 12; ++i) {
            own = "Player(copy)[" + std::to_string(i) + "]";
            if (game.ask("get " + own + ":PlayerScript.type") == "ok 0") return own;
        }
        return own = "Player(copy)";
    }
    void chooseTeams() {
        for (const char* button : {"playTab", "grid/teams", "playMode"}) game.click(button);
    }
    void leave() {
        press("Escape");
        for (const char* button : {"leaveBattle", "leaveNow"}) game.click(button);
        goHome();
    }
    void goHome() { game.say("until home:object.active true 30"); }
    void awaitLoss() { game.say("until Battle:BattleControllerScript.isReconnecting true 20"); }
    void awaitReturn() { game.say("until Battle:BattleControllerScript.isReconnecting false 20"); }
    void loseConnection() {
        game.say("cut 7");
        awaitLoss();
        awaitReturn();
    }
    // Waits for the results of the battle, leaves them, and returns the title and the player's place.
    std::string readResults() {
        game.say("until dialog_results:object.active true 20");
        const std::string title = game.say("get dialog_results/column/band/column/title:Label.text");
        const std::string place = game.say("get dialog_results/column/box/place:Label.text");
        game.click("dialog_results/column/box/leave");
        goHome();
        return title + ", " + place;
    }

    // The battle

    std::string battle(const std::string& field) { return game.say(fight::battle + field); }
    std::string timeLeft() { return game.say("get row/timer/time:Label.text"); }    // "04:07"
    int secondsLeft() {
        int minutes = 0, seconds = 0;
        std::sscanf(timeLeft().c_str(), "%d:%d", &minutes, &seconds);
        return 60 * minutes + seconds;
    }
    void endIn(int seconds) {
        const int end = std::stoi(battle("gameEndTime")) - secondsLeft() + seconds;
        game.say("set Battle:BattleControllerScript.gameEndTime " + std::to_string(end));
    }
    std::string chat() { return game.say("get group/lines:Label.text"); }

    // His avatar

    std::string get(const std::string& field) { return game.say("get " + own + ":PlayerScript." + field); }
    int health() { return std::stoi(get("health")); }
    template<class T>
    void set(const std::string& field, T value) {
        game.say("set " + own + ":PlayerScript." + field + ' ' + std::to_string(value));
    }
    // Waits until a field of the avatar has that value. With "!= " before the value, any other one will do.
    template<class T>
    std::string await(const std::string& field, const T& value, int seconds = 10) {
        std::ostringstream command;
        command << "until " << own << ":PlayerScript." << field << ' ' << value << ' ' << seconds;
        return game.say(command.str());
    }
    void awaitHarm(int before, int seconds = 10) {    // a wound that heals doesn't count
        if (!soon([&] { return health() < before; }, seconds)) throw std::runtime_error(own + " isn't hurt");
    }
    void die(int killer = 0) { game.say("call " + own + " Die " + std::to_string(killer) + " 0 false -1 100"); }
    void rise() {
        game.say("call " + own + " Respawn");
        outliveProtection();
    }
    // New lives can't be hurt for some seconds.
    void outliveProtection() { game.await("call " + own + " isProtected", "false"); }

    void jump(const std::string& there) { game.say("call " + own + " Teleport " + there); }
    void turn(int yaw, int pitch) {
        set("rotationX", yaw);
        set("rotationY", pitch);
    }
    void stand(const std::string& there, int yaw = 0, int pitch = 0) {
        jump(there);
        turn(yaw, pitch);
    }

    // On foot, with keys and the mouse alone. A jump tells the player's own client more than a walk does, and the other clients
    // less. So a player walks where the way is part of what is tested, and jumps only to where that way begins.
    void walk(const std::string& there, int seconds = 50) { game.say("walk " + there + ' ' + std::to_string(seconds)); }
    void face(const std::string& place) { game.say("face " + place); }
    // Straight on towards that place, until a field has that value: "PATH:Component.field VALUE SECONDS".
    void run(const std::string& towards, const std::string& until) {
        face(towards);
        game.say("press W");
        game.say("until " + until);
        game.say("release W");
    }
    void use(const std::string& place) {
        face(place);
        game.say("wait 0.4");    // the offer of a thing that the look has only passed is gone by then
        game.say("until activity:object.active true 5");
        press("F");
    }

    void press(const std::string& key) { hold(key, 0.1f); }
    void hold(const std::string& key, float seconds) {
        game.say("press " + key);
        game.say("wait " + std::to_string(seconds));
        game.say("release " + key);
    }

    // Other avatars

    // This client's copy of the avatar with that network id.
    std::string otherNamed(const std::string& id) {
        for (int i = 1; i <= 12; ++i) {
            const std::string avatar = "Player(copy)[" + std::to_string(i) + "]";
            if (game.ask("get " + avatar + ":PlayerScript.onlineId") == "ok " + id) return avatar;
        }
        return "nobody";
    }
    std::string copyOf(Player& other) { return otherNamed(other.get("onlineId")); }
    Vector3 place(const std::string& avatar) {
        Vector3 place;
        std::istringstream(game.say("get " + avatar + ":object.position")) >> place.x >> place.y >> place.z;
        return place;
    }
    // As an argument of a command.
    std::string placeOf(const std::string& thing) { return withCommas(game.say("get " + thing + ":object.position")); }
    std::string restOf(const std::string& thing) { return withCommas(game.restOf(thing)); }
    // Waits until this client shows the other avatar where it is in its own game.
    void awaitSightOf(Player& other) {
        const std::string copy = copyOf(other);
        if (!soon([&] { return glm::distance(place(copy), other.place(other.own)) < 0.4f; }))
            throw std::runtime_error(copy + " is at " + placeOf(copy) + " instead of " + other.placeOf(other.own));
    }
    // Clients let an avatar that has jumped across the map hurt and take nothing until it could have walked there.
    void awaitTrustOf(Player& other) {
        other.awaitSightOf(*this);
        other.game.await("call " + other.copyOf(*this) + " hasJumped", "false", 30);
    }

    // Puts the victim before the muzzle, at a place where no life begins.
    void aimAt(Player& victim, int weapon) {
        stand("67,7.6,47", 0, -8);
        victim.jump("67,7.6,48.5");
        game.say("call " + own + " ChangeWeapon " + std::to_string(weapon) + " -1");
        awaitSightOf(victim);
        awaitTrustOf(victim);
    }
    // Pulls the trigger until the weapon fires once, since it takes a moment to be drawn.
    void shoot() {
        const std::string last = get("lastShotTime");
        auto fires = [&] {
            game.say("press Mouse0");
            game.say("release Mouse0");
            return get("lastShotTime") != last;
        };
        if (!soon(fires)) throw std::runtime_error("weapon " + get("currentWeapon") + " doesn't fire");
    }
    bool kill(Player& victim, int weapon, int shots = 60) {
        aimAt(victim, weapon);
        const std::string deaths = victim.get("deadTimes");
        for (int shot = 0; shot < shots && victim.get("deadTimes") == deaths; ++shot) {
            press("Mouse0");
            game.say("wait 0.2");    // the gun comes to rest
        }
        return victim.get("deadTimes") != deaths;
    }

    const std::unique_ptr<Proxy> line;

private:
    static std::string withCommas(std::string place) {
        std::ranges::replace(place, ' ', ',');
        return place;
    }

    const std::unique_ptr<DrivenGame> owned_;

public:
    DrivenGame& game;
    std::string own;
};

// The fixture for tests with several players. They share a server, and each of them can have a slow line.
class Battles : public testing::Test {
protected:
    explicit Battles(double delay = 0) : delay_(delay) {}

    Player& enter(const std::string& name) {
        Player& player = *players.emplace_back(std::make_unique<Player>(server, name, delay_));
        player.goHome();
        return player;
    }
    // Brings him into a battle of that kind with those who came before.
    Player& meet(const std::string& name, GameType type = GameType::shooter, int map = 1) {
        Player& player = enter(name);
        player.search(type, map);
        player.arrive(static_cast<int>(players.size()));
        return player;
    }

    // Each of them does it at the same time.
    static void together(std::initializer_list<Player*> some, const std::function<void(Player&)>& act) {
        std::vector<std::future<void>> acts;
        for (Player* player : some) acts.push_back(std::async(std::launch::async, act, std::ref(*player)));
        for (auto& each : acts) each.get();
    }

    void awaitTrust(Player& player) {    // of all others
        for (auto& other : players) {
            if (other.get() != &player) player.awaitTrustOf(*other);
        }
    }

    ServerProcess server;
    std::vector<std::unique_ptr<Player>> players;

private:
    const double delay_;
};

}
