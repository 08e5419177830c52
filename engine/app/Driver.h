#pragma once

#include "engine/scene/Routine.h"

#include <deque>
#include <string>

namespace tess {

// Plays the game for a test: one command a line on standard input, one answer a line, "ok …" or "error …", on standard
// output. All input goes the way of a real device. The commands stand in commands.cpp and widgetCommands.cpp.
class Driver {
public:
    // A command gets the text behind its name and may take several frames. An exception becomes its error answer.
    using Command = Routine (*)(std::string arguments, std::string& answer);
    static void add(const std::string& name, Command command);

    void step(bool frameEnd);    // called before a frame and again after drawing
    bool isIdle() const { return !running_ && lines_.empty(); }
    bool inputEnded() const { return ended_; }

private:
    void read();
    static void reply(std::string text);

    std::string unread_;
    std::deque<std::string> lines_;
    Routine running_;
    std::string answer_;
    bool ended_ = false;
};

// Takes the next word off the text, with the blanks behind it.
std::string takeWord(std::string& text);

}
