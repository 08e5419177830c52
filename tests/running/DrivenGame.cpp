#include "tests/running/DrivenGame.h"

#include <chrono>
#include <functional>
#include <stdexcept>

namespace tess {

std::string DrivenGame::say(const std::string& command) {
    std::string answer = ask(command);
    if (!answer.starts_with("ok")) throw std::runtime_error(command + ": " + answer);
    return answer.size() > 3 ? answer.substr(3) : "";
}

namespace {

// Asks ten times a second until the answer is as it should be. A failure ends the test, since all later steps build on it.
void askUntil(DrivenGame& game, const std::string& question, const std::function<bool(const std::string&)>& isRight,
              int seconds, const std::string& wanted) {
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(seconds);
    std::string last;
    while (!isRight(last = game.ask(question))) {
        if (std::chrono::steady_clock::now() > end)
            throw std::runtime_error(question + " is " + last + " instead of " + wanted);
        game.say("wait 0.1");
    }
}

}

void DrivenGame::await(const std::string& question, const std::string& answer, int seconds) {
    askUntil(*this, question, [&](const std::string& last) { return last == "ok " + answer; }, seconds, answer);
}

void DrivenGame::awaitEndOf(const std::string& object, int seconds) {
    askUntil(*this, "find " + object, [](const std::string& last) { return last.starts_with("error"); }, seconds, "gone");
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
