#include "bench/Guest.h"

#include "engine/base/Settings.h"

#include <cstdio>
#include <fstream>
#include <stdexcept>
#include <string_view>

#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

namespace tess::bench {

namespace {

const std::filesystem::path here = std::filesystem::read_symlink("/proc/self/exe").parent_path();

}

Guest::Guest() : folder_(std::filesystem::temp_directory_path() / ("tessora-bench-" + std::to_string(getpid()))) {
    std::filesystem::remove_all(folder_);
    std::filesystem::create_directories(folder_);
    int output[2];
    if (pipe(output) != 0) throw std::runtime_error("no pipe");
    server_ = fork();
    if (server_ == 0) {
        dup2(output[1], STDOUT_FILENO);
        dup2(output[1], STDERR_FILENO);
        const std::string program = here / "tessora-server", data = folder_ / "server";
        execl(program.c_str(), program.c_str(), "--port", "0", "--data", data.c_str(), "--end-after", "30", nullptr);
        _exit(1);
    }
    close(output[1]);
    int port = 0;
    FILE* said = fdopen(output[0], "r");
    if (std::fscanf(said, "%*[^,], port %d", &port) != 1) throw std::runtime_error("no server");
    address_ = "http://127.0.0.1:" + std::to_string(port);
    std::filesystem::create_directories(folder_ / "player");
    Settings(folder_ / "player/settings.txt").set("tutorial", 99);    // the way leads to the menu
    play("until guest:object.active true 10\nclick guest\nuntil home:object.active true 20\n");
}

Guest::~Guest() {
    kill(server_, SIGTERM);
    waitpid(server_, nullptr, 0);
    std::filesystem::remove_all(folder_);
}

std::vector<std::string> Guest::play(const std::string& commands) const {
    std::ofstream(folder_ / "commands") << commands << "quit\n";
    const std::string line = "'" + (here / "tessora").string() + "' --offscreen --drive --settings '" +
                             (folder_ / "player").string() + "' --server " + address_ + " <'" +
                             (folder_ / "commands").string() + "' 2>/dev/null";
    FILE* game = popen(line.c_str(), "r");
    if (!game) throw std::runtime_error("no game");
    std::vector<std::string> answers;
    std::string error;
    for (char answer[1000]; std::fgets(answer, sizeof answer, game);) {
        const std::string_view text = answer;
        if (text.starts_with("error")) error = text;
        if (!text.starts_with("ok")) continue;
        answers.emplace_back(text);
        answered_ = std::chrono::steady_clock::now();
    }
    if (pclose(game) != 0 || !error.empty()) throw std::runtime_error("the game failed: " + error);
    return answers;
}

double Guest::secondsFor(const std::string& commands) const {
    const auto begin = std::chrono::steady_clock::now();
    play(commands);
    return std::chrono::duration<double>(answered_ - begin).count();
}

}
