#include "engine/app/App.h"
#include "engine/app/Page.h"
#include "engine/base/Settings.h"
#include "engine/input/Devices.h"
#include "engine/input/feed.h"
#include "engine/net/HttpClient.h"
#include "game/core/Tess.h"
#include "game/platform/PlatformWeb.h"
#include "services/gameserver/protocol.h"

#include <emscripten.h>

// The game in a page, which calls its frames. The other side is site/game.js.
namespace {

using namespace tess;

App* app = nullptr;

EM_JS(void, callFromGame, (const char* name, const char* values), { pageFunction(UTF8ToString(name), JSON.parse(UTF8ToString(values))); });

class AroundGame final : public Page {
public:
    void call(const std::string& function, const Json& arguments) override {
        callFromGame(function.c_str(), arguments.write().c_str());
    }
};

void runFrame(bool isSeen) {
    static double last = emscripten_get_now();
    const double now = emscripten_get_now();
    const bool draws = app->isDrawing();
    app->setDrawing(draws && isSeen);
    app->frame((now - last) / 1000);
    if (!isSeen) app->setDrawing(draws);
    last = now;
    if (app->isRunning()) return;
    settings().save();
    page().call("gameEnded");
    emscripten_cancel_main_loop();
}

// Control and W together close a page, so G crouches as well.
void addKeys() {
    for (input::Control& control : input::devices().controls)
        if (control.name == "Down") control.keys.push_back(Key::G);
}

}

extern "C" {

// Browsers draw no frames of a hidden page. Its game goes on all the same, or the player would lose his room.
EMSCRIPTEN_KEEPALIVE void hiddenFrame() {
    if (app->isRunning()) runFrame(false);
}

EMSCRIPTEN_KEEPALIVE void hear(const char* callback, const char* text) {
    if (Ref<PlatformWeb> platform = Tess::SN.as<PlatformWeb>()) platform->hear(callback, text);
}

EMSCRIPTEN_KEEPALIVE void saveSettings() { settings().save(); }

// The player has pressed Escape, which the browser keeps for itself.
EMSCRIPTEN_KEEPALIVE void mouseGivenBack() {
    for (bool down : {true, false}) input::feed::key(Key::Escape, down);
}

}

// "ORIGIN [--drive]": the server that the page came from.
int main(int count, char** arguments) {
    static AroundGame around;
    Page::setCurrent(around);
    const std::string server = arguments[1];
    try {
        app = new App({.content = "/content",
                       .assets = server + "/assets",
                       .settings = "/settings",
                       .server = server,
                       .scene = "Entry",
                       .unencrypted = true,    // the browser decides on that
                       .drive = count > 2 && arguments[2] == std::string("--drive")});
    } catch (const std::exception& error) {
        page().call("gameFailed", Json::array(error.what()));
        return 1;
    }
    addKeys();
    // Servers that end by themselves wait for this one, too.
    http().get(server + std::string(protocol::presencePath), {.limits = noLimits});
    page().call("gameStarted");
    emscripten_set_main_loop([] { runFrame(true); }, 0, true);
}
