#pragma once

#include "game/referee/delays.h"
#include "tests/running/RunningGame.h"
#include "tests/services/ServerProcess.h"

#include <algorithm>
#include <memory>
#include <sstream>
#include <utility>

namespace tess::fight {

// One of several players who fight in Yard.
class Player {
public:
    Player(const ServerProcess& server, const std::string& name) : Player(server, name, server.address("")) {}
    // Over another way to the server.
    Player(const ServerProcess& server, const std::string& name, const std::string& address)
        : Player(std::make_unique<RunningGame>(
              "Entry", std::vector<std::string>{"--server", address, "--settings", (server.folder / name).string()})) {
        game.click("guest");
    }
    // One who is on his way to the home page already.
    explicit Player(std::unique_ptr<DrivenGame> running) : owned_(std::move(running)), game(*owned_) {}

    // Everybody for himself, in Yard.
    void play() {
        game.say("until home:object.active true 20");
        game.say("set Profile:GameParamsScript.glory 100");
        game.say("call UI QuickPlayType 2 1 false");
    }
    void arrive(int players) {
        game.say("until Player(copy)[" + std::to_string(players) + "]:PlayerScript.initialized true 30");
        for (int i = 1; i <= players; ++i) {
            own = "Player(copy)[" + std::to_string(i) + "]";
            if (get("type") == "0") break;
        }
    }
    std::string get(const std::string& field) { return game.say("get " + own + ":PlayerScript." + field); }
    std::string battle(const std::string& field) { return game.say("get Battle:BattleControllerScript." + field); }
    std::string timeLeft() { return game.say("get row/timer/time:Label.text"); }
    std::string chat() { return game.say("get group/lines:Label.text"); }
    void endIn(int seconds) {
        const std::string left = timeLeft();    // "04:07"
        const int end = std::stoi(battle("gameEndTime")) - std::stoi(left) * 60 - std::stoi(left.substr(left.find(':') + 1));
        game.say("set Battle:BattleControllerScript.gameEndTime " + std::to_string(end + seconds));
    }
    void chooseTeams() {
        for (const char* button : {"playTab", "grid/teams", "playMode"}) game.click(button);
    }
    void leave() {
        press("Escape");
        for (const char* button : {"leaveBattle", "leaveNow"}) game.click(button);
        goHome();
    }
    void goHome() { game.say("until home:object.active true 20"); }
    // The rules have ended the battle. Returns what the final table says of it.
    std::string readResults() {
        game.say("until dialog_results:object.active true 20");
        const std::string title = game.say("get dialog_results/column/band/column/title:Label.text");
        const std::string place = game.say("get dialog_results/column/box/place:Label.text");
        game.click("dialog_results/column/box/leave");
        goHome();
        return title + ", " + place;
    }

    // The other one stands before the muzzle, where nobody begins his life.
    void aimAt(Player& victim, int weapon) {
        jump("67,7.6,47");
        victim.game.say("call " + victim.own + " Teleport 67,7.6,48.5");
        game.say("set " + own + ":PlayerScript.rotationX 0");
        game.say("set " + own + ":PlayerScript.rotationY -8");
        game.say("call " + own + " ChangeWeapon " + std::to_string(weapon) + " -1");
        game.say("wait 0.5");
        awaitSightOf(victim);
    }
    void jump(const std::string& there) {
        const Vector3 before = place(own);
        game.say("call " + own + " Teleport " + there);
        owedWalk_ += glm::distance(before, place(own)) / delays::sprint;
    }
    // Other clients take no hit from an avatar that has jumped until it could have walked there.
    void awaitTrust() {
        if (const float walk = std::exchange(owedWalk_, 0.f); walk > 0.5f) game.say("wait " + std::to_string(walk + 1));
    }
    // Until the other one is here where he is in his own game, and takes hits from this one.
    void awaitSightOf(Player& other) {
        awaitTrust();
        const std::string copy = copyOf(other);
        for (int i = 0; i < 200 && glm::distance(place(copy), other.place(other.own)) > 0.4f; ++i) game.say("wait 0.05");
    }
    // The game's time passes more slowly than the clock's where frames take very long, so a new life can be protected for longer
    // than its player has waited.
    bool kill(Player& victim, int weapon, int shots = 60) {
        aimAt(victim, weapon);
        const std::string deaths = victim.get("deadTimes");
        for (int shot = 0; shot < shots && victim.get("deadTimes") == deaths; ++shot) {
            game.say("press Mouse0");
            game.say("wait 0.05");
            game.say("release Mouse0");
            game.say("wait 0.2");
        }
        return victim.get("deadTimes") != deaths;
    }
    void press(const std::string& key) {
        game.say("press " + key);
        game.say("wait 0.1");
        game.say("release " + key);
    }
    template<class T>
    void set(const std::string& field, T value) {
        game.say("set " + own + ":PlayerScript." + field + ' ' + std::to_string(value));
    }
    // As an argument of a command.
    std::string placeOf(const std::string& thing) {
        std::string place = game.say("get " + thing + ":object.position");
        std::ranges::replace(place, ' ', ',');
        return place;
    }
    // His copy of the avatar with that network id.
    std::string otherNamed(const std::string& id) {
        for (int i = 1; i <= 12; ++i) {
            const std::string avatar = "Player(copy)[" + std::to_string(i) + "]";
            if (game.say("get " + avatar + ":PlayerScript.onlineId") == id) return avatar;
        }
        return "nobody";
    }
    std::string copyOf(Player& other) { return otherNamed(other.get("onlineId")); }
    int health() { return std::stoi(get("health")); }
    void rise() {
        game.say("call " + own + " Respawn");
        outliveProtection();
    }
    // New lives can't be hurt for three seconds.
    void outliveProtection() { game.say("wait 3.2"); }
    // Until a field of his avatar has that value, or with "!= " before it another one.
    template<class T>
    void await(const std::string& field, const T& value, int seconds = 10) {
        std::ostringstream command;
        command << "until " << own << ":PlayerScript." << field << ' ' << value << ' ' << seconds;
        game.say(command.str());
    }
    void awaitHarm(int health, int seconds = 10) { await("health", "!= " + std::to_string(health), seconds); }
    Vector3 place(const std::string& avatar) {
        Vector3 place;
        std::istringstream(game.say("get " + avatar + ":object.position")) >> place.x >> place.y >> place.z;
        return place;
    }

    void stand(const std::string& place, int yaw, int pitch) {
        jump(place);
        game.say("set " + own + ":PlayerScript.rotationX " + std::to_string(yaw));
        game.say("set " + own + ":PlayerScript.rotationY " + std::to_string(pitch));
    }

private:
    const std::unique_ptr<DrivenGame> owned_;
    float owedWalk_ = 0;    // seconds

public:
    DrivenGame& game;
    std::string own;
};

}
