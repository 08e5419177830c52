#include "tests/running/DrivenGame.h"

#include <gtest/gtest.h>

#include <chrono>

namespace tess {

std::string DrivenGame::say(const std::string& command) {
    std::string answer = ask(command);
    EXPECT_TRUE(answer.starts_with("ok")) << command << ": " << answer;
    return answer.size() > 3 ? answer.substr(3) : "";
}

void DrivenGame::click(const std::string& path, const std::string& how) {
    auto end = std::chrono::steady_clock::now() + std::chrono::seconds(30);
    std::string answer;
    while ((answer = ask(how + " " + path)) != "ok" && std::chrono::steady_clock::now() < end) say("wait 0.05");
    EXPECT_EQ(answer, "ok") << path;
}

}
