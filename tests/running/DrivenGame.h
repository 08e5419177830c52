#pragma once

#include <functional>
#include <string>

namespace tess {

// Asks again and again until that holds; false after so many seconds.
bool soon(const std::function<bool()>& holds, double seconds = 10);

// A running game that a test plays through the driver's commands.
class DrivenGame {
public:
    virtual ~DrivenGame() = default;
    // The whole answer, for commands that are to fail.
    virtual std::string ask(const std::string& command) = 0;
    virtual int quit() = 0;    // the exit code
    // The answer to one command, without "ok ". An error ends the test, since all later steps would only wait for their time-outs.
    std::string say(const std::string& command);
    // Asks until that is the answer. A command that fails counts as no answer.
    void await(const std::string& question, const std::string& answer, int seconds = 20);
    std::string awaitOther(const std::string& question, const std::string& answer, int seconds = 20);    // than that
    std::string restOf(const std::string& object);    // its position once it no longer moves
    void awaitEndOf(const std::string& object, int seconds = 10);
    void click(const std::string& path, const std::string& how = "click");    // as soon as it is there for it
    void tap(const std::string& path) { click(path, "tap"); }                 // with a finger
};

}
