#pragma once

#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/input/Input.h"
#include "engine/scene/Component.h"

#include <deque>

namespace tess {

// The window with the log and the command line. A swipe down from the upper edge opens the window, and a swipe up closes it;
// swipes that begin on a button or in the look zone don't count. The back-quote key does both, and the back key closes it.
// The first word of a line calls the method CMD_<word> of the console or of any component in the loaded scenes.
class GUIConsole : public Component {
    COMPONENT(GUIConsole, Component)

public:
    struct ConsoleMessage {
        std::string message;
        std::string stackTrace;
        LogKind type;
    };
    std::deque<ConsoleMessage> entries;
    bool show = false;
    bool collapse = true;    // shows repeated lines once

    bool takesBackKey() const { return show || closedAt_ == frameNumber(); }

    void Execute(const std::string& line);
    void HandleLog(const std::string& message, const std::string& stackTrace, LogKind kind);
    void Clear();    // keeps errors and exceptions
    void ClearAll() { entries.clear(); }

    void CMD_clr() { ClearAll(); }
    void CMD_set(const List<std::string>& words);
    void CMD_get(const List<std::string>& words);
    void CMD_geti(const List<std::string>& words);
    void CMD_getf(const List<std::string>& words);

    // The meaning of a swipe from one place of the screen to another, in pixels with y up.
    enum class Swipe { none, open, close };
    static Swipe swipeOf(Vector2 from, Vector2 to, Vector2 screen);

protected:
    void created() override;
    void enabled() override;
    void disabled() override;
    void update() override;
    void gui() override;
    void destroyed() override;

private:
    void followSwipe();
    static bool isFreePlace(Vector2 pixels);
    Routine mobileInput();

    Vector2 scrollPos_{0};
    bool isFollowing_ = false;
    Vector2 pressedAt_{0};
    std::string typed_;
    bool startsTyping_ = false;
    uint64_t closedAt_ = 0;    // the frame in which the back key closed the window
};

}
