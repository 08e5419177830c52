#include "engine/app/App.h"
#include "engine/app/device.h"
#include "engine/base/Log.h"
#include "engine/graphics/Screen.h"
#include "engine/net/HttpClient.h"
#include "engine/net/address.h"
#include "services/gameserver/protocol.h"

#include <charconv>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <filesystem>
#include <string>

namespace {

constexpr const char* help = R"(Tessora: a shooter in worlds built of cubes.

  --offscreen          without a display, drawn in software
  --size WIDTHxHEIGHT  of the window
  --settings FOLDER    of this player; several players run side by side with a folder each
  --server ADDRESS     another server than the one on this machine
  --let-everyone-listen  goes without encryption to a server on another machine: whoever is on the way can take over
                       the account
  --scene NAME         begins with this scene, for instance samples/hello
  --phone              with the controls of a phone
  --drive              takes commands on standard input and answers on standard output
)";

struct Wrong {
    std::string text;
};

void readSize(const std::string& text, tess::App::Options& options) {
    const char* end = text.data() + text.size();
    auto width = std::from_chars(text.data(), end, options.width);
    if (width.ptr == end || *width.ptr != 'x' || std::from_chars(width.ptr + 1, end, options.height).ptr != end ||
        options.width < 64 || options.height < 64 || options.width > 16384 || options.height > 16384)
        throw Wrong{"--size takes a width and a height, like 1280x720, not " + text};
}

std::string settingsFolder() {
    if (const char* folder = std::getenv("XDG_DATA_HOME")) return std::string(folder) + "/tessora";
    if (const char* home = std::getenv("HOME")) return std::string(home) + "/.local/share/tessora";
    return "tessora-settings";
}

tess::App::Options readOptions(int count, char** arguments) {
    tess::App::Options options;
    options.content = (std::filesystem::read_symlink("/proc/self/exe").parent_path() / "content").string();
    options.settings = settingsFolder();
    options.server = "http://127.0.0.1:" + std::to_string(tess::protocol::defaultPort);
    options.scene = "Entry";
    for (int i = 1; i < count; ++i) {
        std::string name = arguments[i];
        auto value = [&]() -> std::string {
            if (i + 1 == count) throw Wrong{name + " needs a value"};
            return arguments[++i];
        };
        if (name == "--offscreen")
            options.offscreen = true;
        else if (name == "--drive")
            options.drive = true;
        else if (name == "--phone")
            tess::playAs(tess::PlayerKind::android);
        else if (name == "--size")
            readSize(value(), options);
        else if (name == "--settings")
            options.settings = value();
        else if (name == "--server")
            options.server = value();
        else if (name == "--let-everyone-listen")
            options.unencrypted = true;
        else if (name == "--scene")
            options.scene = value();
        else if (name == "--help") {
            std::fputs(help, stdout);
            std::exit(0);
        } else
            throw Wrong{"there is no option " + name + "; --help lists them"};
    }
    while (options.server.ends_with('/')) options.server.pop_back();
    const std::string host = tess::hostOf(options.server);
    if (host.empty()) throw Wrong{options.server + " is no address like https://example.org:4774"};
    bool isOpen = !tess::isThisMachine(host) && !options.server.starts_with("https:");
    if (isOpen && !options.unencrypted)
        throw Wrong{options.server + " is another machine: it needs https, or --let-everyone-listen"};
    return options;
}

}

int main(int count, char** arguments) {
    try {
        const tess::App::Options options = readOptions(count, arguments);
        tess::App app(options);
        if (!options.offscreen && tess::screen().kind() != tess::Screen::Kind::window)
            throw Wrong{"there is no display for its window; --offscreen draws without one"};
        // The server on this machine ends some time after the last game that holds a connection to it.
        tess::http().get(app.serverAddress() + std::string(tess::protocol::presencePath), {.limits = tess::noLimits});
        return app.run();
    } catch (const Wrong& wrong) {
        std::fprintf(stderr, "tessora: %s\n", wrong.text.c_str());
        return 2;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "tessora: %s\n", error.what());
        return 1;
    }
}
