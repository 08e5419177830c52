#include "tests/running/DrivenGame.h"

#include <chrono>
#include <stdexcept>

namespace tess {

std::string DrivenGame::say(const std::string& command) {
    std::string answer = ask(command);
    if (!answer.starts_with("ok")) throw std::runtime_error(command + ": " + answer);
    return answer.size() > 3 ? answer.substr(3) : "";
}

void DrivenGame::click(const std::string& path, const std::string& how) {
    auto end = std::chrono::steady_clock::now() + std::chrono::seconds(30);
    std::string answer;
    while ((answer = ask(how + " " + path)) != "ok" && std::chrono::steady_clock::now() < end) say("wait 0.05");
    if (answer != "ok") throw std::runtime_error(how + " " + path + ": " + answer);
}

}
