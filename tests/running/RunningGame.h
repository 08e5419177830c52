#pragma once

#include "engine/graphics/Picture.h"

#include <string>
#include <vector>

#include <sys/types.h>

namespace tess {

// A game of its own, off screen, that a test plays through the driver's commands. Its player has passed the tutorial, unless the
// test gives it a folder with a settings file.
class RunningGame {
public:
    explicit RunningGame(const std::string& scene, std::vector<std::string> options = {});
    ~RunningGame();
    RunningGame(const RunningGame&) = delete;

    // The answer to one command, without "ok "; an error is a failure of the test.
    std::string say(const std::string& command);
    // The whole answer, for commands that are to fail.
    std::string ask(const std::string& command);
    void click(const std::string& path, const std::string& how = "click");    // as soon as it is there for it
    void tap(const std::string& path) { click(path, "tap"); }                // with a finger
    Picture picture();    // what it shows
    int quit();           // the exit code

private:
    pid_t process_ = -1;
    int input_ = -1, output_ = -1;
    std::string unread_;
    std::string settings_;
};

}
