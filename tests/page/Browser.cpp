#include "tests/page/Browser.h"

#include "engine/base/digest.h"
#include "engine/base/files.h"

#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/beast/core.hpp>
#include <boost/beast/websocket.hpp>
#include <gtest/gtest.h>

#include <csignal>
#include <fcntl.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

namespace tess {

namespace asio = boost::asio;
namespace beast = boost::beast;

namespace {

// The driver reads its commands from standard input and answers on standard output, so a page gets both.
constexpr const char* driverOfPage = R"(
    window.driver = {
        input: [], answers: [],
        ask(line) {
            this.input.push(...new TextEncoder().encode(line + '\n'));
            return new Promise(done => this.answers.push(done));
        },
    };
    let module;
    Object.defineProperty(window, 'Module', {
        get: () => module,
        set(value) {
            if (module) return;
            module = value;
            module.arguments.push('--drive');
            module.stdin = () => driver.input.shift();
            const print = module.print;
            module.print = line => /^(ok|error)( |$)/.test(line) && driver.answers.length ? driver.answers.shift()(line) : print(line);
        },
    });
    localStorage.getItem('tessora settings') ?? localStorage.setItem('tessora settings', 'int\ttutorial\t99\n');
)";

}

struct Browser::Socket {
    asio::io_context context;
    beast::websocket::stream<asio::ip::tcp::socket> stream{context};
};

Browser::Browser() : folder_(std::filesystem::temp_directory_path() / ("tessora-browser-" + toHex(randomBytes(8)))) {
    const std::string profile = "--user-data-dir=" + folder_.string();
    // Pictures are drawn in software, so that the tests need no graphics card.
    std::vector<const char*> arguments = {"chromium", "--headless=new", "--remote-debugging-port=0", profile.c_str(),
                                          "--use-angle=swiftshader", "--enable-unsafe-swiftshader", "--ignore-gpu-blocklist",
                                          "--no-first-run", "--mute-audio", "--autoplay-policy=no-user-gesture-required",
                                          "--disable-backgrounding-occluded-windows", "--disable-renderer-backgrounding",
                                          // The browser asks nobody but the test's server.
                                          "--disable-background-networking", "--disable-component-update", "--disable-sync",
                                          "--disable-quic"};
    if (geteuid() == 0) arguments.push_back("--no-sandbox");    // else it doesn't start for root
    arguments.insert(arguments.end(), {"about:blank", nullptr});
    int output[2];
    if (pipe2(output, O_CLOEXEC)) throw std::runtime_error("no pipe");
    posix_spawn_file_actions_t actions;
    posix_spawn_file_actions_init(&actions);
    posix_spawn_file_actions_adddup2(&actions, output[1], STDERR_FILENO);
    if (posix_spawnp(&process_, arguments[0], &actions, nullptr, const_cast<char**>(arguments.data()), environ))
        throw std::runtime_error("there is no chromium");
    posix_spawn_file_actions_destroy(&actions);
    close(output[1]);

    std::string said, path;
    int port = 0;
    char letter, name[128];
    while (read(output[0], &letter, 1) == 1) {
        if (letter != '\n') {
            said += letter;
        } else if (std::sscanf(said.c_str(), "DevTools listening on ws://127.0.0.1:%d%127s", &port, name) == 2) {
            path = name;
            break;
        } else {
            said.clear();
        }
    }
    close(output[0]);    // whatever else it has to say
    if (path.empty()) throw std::runtime_error("chromium doesn't start");
    socket_ = std::make_unique<Socket>();
    socket_->stream.next_layer().connect({asio::ip::make_address("127.0.0.1"), static_cast<uint16_t>(port)});
    socket_->stream.read_message_max(0);
    socket_->stream.handshake("127.0.0.1:" + std::to_string(port), path);
}

Browser::~Browser() {
    kill(process_, SIGTERM);
    waitpid(process_, nullptr, 0);
    std::error_code ignored;
    std::filesystem::remove_all(folder_, ignored);
}

Json Browser::call(const std::string& method, const Json& parameters, const std::string& session) {
    Json message = Json::object({{"id", ++calls_}, {"method", method}, {"params", parameters}});
    if (!session.empty()) message.set("sessionId", session);
    socket_->stream.write(asio::buffer(message.write()));
    while (true) {
        beast::flat_buffer buffer;
        socket_->stream.read(buffer);
        const Json answer = Json::parse({static_cast<const char*>(buffer.data().data()), buffer.size()});
        const Json* id = answer.find("id");
        if (id && *id == Json(calls_))
            return answer.has("result") ? answer["result"] : throw std::runtime_error(method + ": " + answer.write());
        // The page's own words show why a test fails.
        const Json* event = answer.find("method");
        if (event && event->text() == "Runtime.consoleAPICalled") {
            for (const Json& part : answer["params"]["args"])
                if (const Json* value = part.find("value")) std::fprintf(stderr, "page: %s\n", value->text().c_str());
        }
    }
}

std::string Browser::open() {
    const Json target = call("Target.createTarget", Json::object({{"url", "about:blank"}, {"newWindow", true}}));
    return call("Target.attachToTarget", Json::object({{"targetId", target["targetId"]}, {"flatten", true}}))["sessionId"]
        .text();
}

PageGame::PageGame(Browser& browser, const std::string& address, Device device)
    : browser_(browser), session_(browser.open()), isPhone_(device == Device::phone) {
    call("Runtime.enable");
    call("Page.enable");
    scaleDisplay(isPhone_ ? 3 : 1);
    call("Emulation.setTouchEmulationEnabled", Json::object({{"enabled", isPhone_}}));
    call("Page.addScriptToEvaluateOnNewDocument", Json::object({{"source", driverOfPage}}));
    call("Page.navigate", Json::object({{"url", address}}));
    runUntil("window.Module?.calledRun");
    say("draw false");    // pictures are drawn when a test asks for one
}

Json PageGame::call(const std::string& method, const Json& parameters) {
    return browser_.call(method, parameters, session_);
}

void PageGame::scaleDisplay(double pixelsPerUnit) {
    call("Emulation.setDeviceMetricsOverride", Json::object({{"width", isPhone_ ? 844 : 640},
                                                             {"height", isPhone_ ? 390 : 400},
                                                             {"deviceScaleFactor", pixelsPerUnit},
                                                             {"mobile", isPhone_}}));
}

Json PageGame::run(const std::string& script) {
    const Json answer =
        call("Runtime.evaluate", Json::object({{"expression", script}, {"awaitPromise", true}, {"returnByValue", true}}));
    if (answer.has("exceptionDetails")) throw std::runtime_error(answer["exceptionDetails"].write());
    const Json* value = answer["result"].find("value");
    return value ? *value : Json();
}

void PageGame::runUntil(const std::string& condition, int seconds) {
    const Json met = run("new Promise(done => { const end = Date.now() + " + std::to_string(seconds * 1000) +
                         "; const look = () => { const met = Boolean(" + condition +
                         "); met || Date.now() > end ? done(met) : setTimeout(look, 50); }; look(); })");
    if (met != Json(true)) throw std::runtime_error("in vain for: " + condition);
}

std::string PageGame::ask(const std::string& command) { return run("driver.ask(" + Json(command).write() + ")").text(); }

void PageGame::typeOnScreen(const std::string& text) {
    call("Input.insertText", Json::object({{"text", text}}));
    for (const char* type : {"keyDown", "keyUp"})
        call("Input.dispatchKeyEvent",
             Json::object({{"type", type}, {"key", "Enter"}, {"code", "Enter"}, {"windowsVirtualKeyCode", 13}}));
}

void PageGame::tellMouse(const char* event, Vector2 place, const char* button) {
    call("Input.dispatchMouseEvent",
         Json::object({{"type", event}, {"x", place.x}, {"y", place.y}, {"button", button}, {"clickCount", 1}}));
}

void PageGame::moveMouse(Vector2 place) { tellMouse("mouseMoved", place, "none"); }

void PageGame::pressMouse(Vector2 place) {
    moveMouse(place);
    for (const char* event : {"mousePressed", "mouseReleased"}) tellMouse(event, place, "left");
}

int PageGame::quit() {
    say("quit");
    return 0;
}

void PageGame::picture(const std::filesystem::path& file) {
    writeFile(file, fromBase64(call("Page.captureScreenshot", Json::object({{"format", "png"}}))["data"].text()));
}

}
