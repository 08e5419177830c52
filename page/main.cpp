#include "engine/app/App.h"
#include "engine/app/Page.h"
#include "engine/app/device.h"
#include "engine/base/Settings.h"
#include "engine/input/Devices.h"
#include "engine/input/feed.h"
#include "engine/net/HttpClient.h"
#include "engine/ui/events.h"
#include "game/core/Tess.h"
#include "game/platform/PlatformWeb.h"
#include "page/Sharpness.h"
#include "services/gameserver/protocol.h"

#include <emscripten.h>

// The game in a page. The browser calls its frames, and site/game.js is the page's side.
namespace {

using namespace tess;

App* app = nullptr;

EM_JS(void, callFromGame, (const char* name, const char* values),
      { pageFunction(UTF8ToString(name), JSON.parse(UTF8ToString(values))); });

class AroundGame final : public Page {
public:
    void call(const std::string& function, const Json& arguments) override {
        callFromGame(function.c_str(), arguments.write().c_str());
    }
};

EM_JS(double, pixelRatio, (), { return devicePixelRatio; });

EM_JS(void, fitCanvas, (double part), { fitPicture(part); });

// SDL makes a picture as large as the page, in its units, of which scaled displays have fewer than pixels.
void fitPicture(double frame) {
    static Sharpness sharpness;
    if (app->isDrawing()) sharpness.add(frame, pixelRatio());
    fitCanvas(sharpness.part());
}

void runFrame(bool isSeen) {
    static double last = emscripten_get_now();
    const double now = emscripten_get_now();
    const bool draws = app->isDrawing();
    if (isSeen) fitPicture((now - last) / 1000);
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

// Browsers draw no frames of a hidden page. The game goes on, or the player would lose his place in the room.
EMSCRIPTEN_KEEPALIVE void hiddenFrame() {
    if (app->isRunning()) runFrame(false);
}

EMSCRIPTEN_KEEPALIVE void hear(const char* callback, const char* text) {
    if (Ref<PlatformWeb> platform = Tess::SN.as<PlatformWeb>()) platform->hear(callback, text);
}

EMSCRIPTEN_KEEPALIVE void saveSettings() { settings().save(); }

// The page tells the text in its field for phones, and whether the player goes on: 0 yes, 1 done, 2 closed the field.
EMSCRIPTEN_KEEPALIVE void typed(const char* text, int end) {
    input::devices().typeWhole(text);
    if (end) input::devices().closeKeyboard(end == 1);
}

EMSCRIPTEN_KEEPALIVE bool takesText() { return ui::isTyping() || input::devices().keyboard; }
EMSCRIPTEN_KEEPALIVE void paste(const char* text) { input::feed::text(text); }

// The player has pressed Escape, which the browser keeps for itself.
EMSCRIPTEN_KEEPALIVE void mouseGivenBack() {
    for (bool down : {true, false}) input::feed::key(Key::Escape, down);
}
}

// "ORIGIN [--phone] [--drive]": the server that the page came from.
int main(int count, char** arguments) {
    auto has = [&](std::string_view option) {
        return std::find(arguments + 2, arguments + count, option) != arguments + count;
    };
    if (has("--phone")) setPageOnPhone();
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
                       .drive = has("--drive")});
    } catch (const std::exception& error) {
        page().call("gameFailed", Json::array(error.what()));
        return 1;
    }
    addKeys();
    // A server that ends without players stays as long as this connection.
    http().get(server + std::string(protocol::presencePath), {.limits = noLimits});
    page().call("gameStarted");
    emscripten_set_main_loop([] { runFrame(true); }, 0, true);
}
