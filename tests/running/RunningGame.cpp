/*
 * Runs the game as a child process and talks with it through two pipes, one line out for a command
 * and one line back. The constructor prepares the settings, starts the program and keeps its own
 * ends of the pipes; ask() makes the exchange, and bytes that follow an answer wait in unread_ for
 * the next one. quit() lets the game end by itself, while the destructor kills a game that hasn't
 * been quit and removes the temporary folder.
 */
#include "tests/running/RunningGame.h"

#include "engine/base/Settings.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <csignal>
#include <fcntl.h>
#include <filesystem>
#include <fstream>
#include <poll.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

namespace tess {

namespace {

constexpr int patience = 60'000;    // milliseconds that one answer may take

void passTutorial(const std::filesystem::path& folder) {
    const std::filesystem::path file = folder / "settings.txt";
    if (std::filesystem::exists(file)) return;
    std::filesystem::create_directories(folder);
    Settings(file).set("tutorial", 99);
}

}

RunningGame::RunningGame(const std::string& scene, std::vector<std::string> options, const std::string& name) {
    static int count = 0;
    settings_ = (std::filesystem::temp_directory_path() /
                 ("tessora-test-" + std::to_string(getpid()) + "-" + std::to_string(++count)))
                    .string();
    std::string program = std::string(TESSORA_BINARIES) + "/" + name;
    std::vector<std::string> words{program,      "--offscreen", "--drive", "--size", "640x360",
                                   "--settings", settings_,     "--scene", scene};
    words.insert(words.end(), options.begin(), options.end());
    // The options may hold a second --settings, so the search goes from the back, and one step
    // back in reversed order is the word after the match: of "--settings A --settings B" it takes
    // B. A folder must follow the option. settings_ keeps the temporary folder, so a given one
    // isn't removed at the end.
    passTutorial(*(std::ranges::find(words.rbegin(), words.rend(), "--settings") - 1));
    std::vector<char*> arguments;
    for (std::string& word : words) arguments.push_back(word.data());
    arguments.push_back(nullptr);

    int toGame[2], fromGame[2];
    // The child keeps just the copies made by dup2, which don't carry the flag. Otherwise it would
    // hold the writing end of its own input and wouldn't see that input end.
    if (pipe2(toGame, O_CLOEXEC) || pipe2(fromGame, O_CLOEXEC)) throw std::runtime_error("no pipes");
    posix_spawn_file_actions_t actions;
    posix_spawn_file_actions_init(&actions);
    posix_spawn_file_actions_adddup2(&actions, toGame[0], STDIN_FILENO);
    posix_spawn_file_actions_adddup2(&actions, fromGame[1], STDOUT_FILENO);
    int error = posix_spawn(&process_, program.c_str(), &actions, nullptr, arguments.data(), environ);
    posix_spawn_file_actions_destroy(&actions);
    // With the child's ends closed here, read() can return 0 once the game has ended, instead of
    // waiting.
    close(toGame[0]);
    close(fromGame[1]);
    input_ = toGame[1];
    output_ = fromGame[0];
    if (error) throw std::runtime_error("can't start " + program);
    say("draw false");    // pictures are drawn when a test asks for one
}

RunningGame::~RunningGame() {
    // After quit() process_ is -1, and kill() with -1 would signal all processes that the user may
    // reach.
    if (process_ > 0) {
        kill(process_, SIGKILL);
        waitpid(process_, nullptr, 0);
    }
    if (input_ >= 0) close(input_);
    close(output_);
    std::filesystem::remove_all(settings_);
}

Picture RunningGame::picture() {
    std::string file = settings_ + "/picture.png";
    say("shot " + file);
    std::ifstream stream(file, std::ios::binary);
    return decodePicture(Bytes{std::istreambuf_iterator<char>(stream), {}});
}

std::string RunningGame::ask(const std::string& command) {
    std::string line = command + "\n";
    if (write(input_, line.data(), line.size()) != static_cast<ssize_t>(line.size()))
        return "error the game takes no commands";
    size_t end;
    while ((end = unread_.find('\n')) == std::string::npos) {
        pollfd output{output_, POLLIN, 0};
        char bytes[4096];
        // A timeout gives 0, just as the end of the output does, and both become an error answer.
        ssize_t count = poll(&output, 1, patience) > 0 ? read(output_, bytes, sizeof bytes) : 0;
        if (count <= 0) return "error no answer to " + command;
        unread_.append(bytes, count);
    }
    std::string answer = unread_.substr(0, end);
    unread_.erase(0, end + 1);
    return answer;
}

int RunningGame::quit() {
    say("quit");
    int status = 0;
    waitpid(process_, &status, 0);
    process_ = -1;
    return WIFEXITED(status) ? WEXITSTATUS(status) : -1;
}

}
