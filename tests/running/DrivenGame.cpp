#include "tests/running/DrivenGame.h"

#include <chrono>
#include <stdexcept>
#include <thread>
#include <utility>

namespace tess {

bool soon(const std::function<bool()>& holds, double seconds) {
    const auto end = std::chrono::steady_clock::now() + std::chrono::duration<double>(seconds);
    while (!holds()) {
        if (std::chrono::steady_clock::now() > end) return false;
        std::this_thread::sleep_for(std::chrono::milliseconds(20));
    }
    return true;
}

std::string DrivenGame::say(const std::string& command) {
    std::string answer = ask(command);
    if (!answer.starts_with("ok")) throw std::runtime_error(command + ": " + answer);
    return answer.size() > 3 ? answer.substr(3) : "";
}

namespace {

// Asks ten times a second until the answer is as it should be. A failure ends the test, since all later steps build on it.
std::string askUntil(DrivenGame& game, const std::string& question, const std::function<bool(const std::string&)>& isRight,
                     int seconds, const std::string& wanted) {
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(seconds);
    std::string last;
    while (!isRight(last = game.ask(question))) {
        if (std::chrono::steady_clock::now() > end)
            throw std::runtime_error(question + " is " + last + " instead of " + wanted);
        game.say("wait 0.1");
    }
    return last;
}

}

void DrivenGame::await(const std::string& question, const std::string& answer, int seconds) {
    askUntil(*this, question, [&](const std::string& last) { return last == "ok " + answer; }, seconds, answer);
}

std::string DrivenGame::awaitOther(const std::string& question, const std::string& answer, int seconds) {
    auto isOther = [&](const std::string& last) { return last.starts_with("ok") && last != "ok " + answer; };
    const std::string last = askUntil(*this, question, isOther, seconds, "another one");
    return last.size() > 3 ? last.substr(3) : "";
}

void DrivenGame::awaitEndOf(const std::string& object, int seconds) {
    askUntil(*this, "find " + object, [](const std::string& last) { return last.starts_with("error"); }, seconds, "gone");
}

std::string DrivenGame::restOf(const std::string& object) {
    say("until " + object + ":object.active true 10");
    std::string last, now;
    while ((now = say("get " + object + ":object.position")) != std::exchange(last, now)) say("wait 0.1");
    return now;
}

void DrivenGame::click(const std::string& path, const std::string& how) {
    auto end = std::chrono::steady_clock::now() + std::chrono::seconds(30);
    std::string answer;
    while ((answer = ask(how + " " + path)) != "ok" && std::chrono::steady_clock::now() < end) {
        ask("click nameOk");    // the home page asks new players for their names first
        say("wait 0.05");
    }
    if (answer != "ok") throw std::runtime_error(how + " " + path + ": " + answer);
}

}
