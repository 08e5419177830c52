#include "bench/Bench.h"

#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <stdexcept>

using namespace tess;
using namespace tess::bench;

namespace {

const std::filesystem::path here = std::filesystem::read_symlink("/proc/self/exe").parent_path();

// Plays the game with the driver's commands and waits for its end.
void play(const std::string& server, const std::string& commands) {
    std::string line = "printf '" + commands + "quit\\n' | '" + (here / "tessora").string() +
                       "' --offscreen --drive --server " + server + " --settings '" + (here / "bench-player").string() +
                       "' 2>&1 | grep -q '^error' && exit 1 || exit 0";
    if (std::system(line.c_str()) != 0) throw std::runtime_error("the game didn't come to the home menu");
}

const Bench start("start to home menu", [] {
    const std::filesystem::path data = here / "bench-server";
    std::filesystem::remove_all(data);
    std::filesystem::remove_all(here / "bench-player");
    std::string command =
        "'" + (here / "tessora-server").string() + "' --port 0 --end-after 20 --data '" + data.string() + "' 2>&1";
    FILE* server = popen(command.c_str(), "r");
    int port = 0;
    if (!server || std::fscanf(server, "%*[^,], port %d", &port) != 1) throw std::runtime_error("no server");
    const std::string address = "http://127.0.0.1:" + std::to_string(port);
    const std::string home = "until rank:Label.text 1 - Newcomer 20\\n";
    play(address, "wait 2\\nclick guest\\n" + home);
    return Row{medianMilliseconds([&] { play(address, home); }), "ms", 1500};
});

}
