#pragma once

#include "engine/graphics/Picture.h"
#include "tests/running/DrivenGame.h"

#include <string>
#include <vector>

#include <sys/types.h>

namespace tess {

// A game of its own, off screen. Its player has passed the tutorial, unless the
// test gives it a folder with a settings file.
class RunningGame : public DrivenGame {
public:
    explicit RunningGame(const std::string& scene, std::vector<std::string> options = {},
                         const std::string& program = "tessora");
    ~RunningGame() override;
    RunningGame(const RunningGame&) = delete;

    std::string ask(const std::string& command) override;
    Picture picture();    // what it shows
    int quit() override;

private:
    pid_t process_ = -1;
    int input_ = -1, output_ = -1;
    std::string unread_;
    std::string settings_;
};

}
