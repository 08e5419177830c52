#pragma once

#include "engine/base/Json.h"
#include "engine/base/maths.h"
#include "tests/running/DrivenGame.h"

#include <filesystem>
#include <memory>

#include <sys/types.h>

namespace tess {

// A browser without a display, driven by its own protocol.
class Browser {
public:
    Browser();
    ~Browser();
    Browser(const Browser&) = delete;

    std::string open();    // an empty page; answers its session
    Json call(const std::string& method, const Json& parameters = Json::object(), const std::string& session = "");

private:
    struct Socket;
    std::filesystem::path folder_;
    pid_t process_ = -1;
    std::unique_ptr<Socket> socket_;
    int calls_ = 0;
};

// The game in a page of its own. Beside the driver's commands it takes scripts of the page.
class PageGame : public DrivenGame {
public:
    enum class Device { desk, phone };
    PageGame(Browser& browser, const std::string& address, Device device = Device::desk);

    std::string ask(const std::string& command) override;
    int quit() override;
    Json run(const std::string& script);    // what it answers, or the page's promise of it
    void runUntil(const std::string& condition, int seconds = 60);
    void typeOnScreen(const std::string& text);    // with the browser's keyboard, and Enter
    void scaleDisplay(double pixelsPerUnit);
    // With the browser's mouse, in the page's units. The ways of a captured mouse count from where it was told last.
    void moveMouse(Vector2 place);
    void pressMouse(Vector2 place);
    void picture(const std::filesystem::path& file);

private:
    Json call(const std::string& method, const Json& parameters = Json::object());
    void tellMouse(const char* event, Vector2 place, const char* button);

    Browser& browser_;
    const std::string session_;
    const bool isPhone_;
};

}
