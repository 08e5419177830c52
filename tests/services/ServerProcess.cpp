/*
 * Runs a tessora-server as a child process and talks to it in lines over two pipes. The
 * constructor makes the folder and calls restart, which forks and waits for the line that tells
 * the port; command then writes one line and reads one back. A process_ of 0 means that no child
 * is running, and both kill and waitForEnd set it when they have reaped the child and closed the
 * streams.
 */
#include "tests/services/ServerProcess.h"

#include <fcntl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <stdexcept>

namespace tess {

ServerProcess::ServerProcess(std::vector<std::string> options)
    : folder(std::filesystem::temp_directory_path() / ("tessora " + protocol::newKey())), options_(std::move(options)) {
    std::filesystem::create_directory(folder);
    restart();
}

ServerProcess::~ServerProcess() {
    kill();
    std::filesystem::remove_all(folder);
}

void ServerProcess::restart() {
    std::vector<std::string> words = {
        TESSORA_BINARIES "/tessora-server", "--drive", "--port", std::to_string(port_), "--data", folder / "data"};
    words.insert(words.end(), options_.begin(), options_.end());
    std::vector<char*> arguments;
    // These point into words, which must not change or go away before execv.
    for (std::string& word : words) arguments.push_back(word.data());
    arguments.push_back(nullptr);

    int input[2], output[2];
    if (pipe2(input, O_CLOEXEC) != 0 || pipe2(output, O_CLOEXEC) != 0) throw std::runtime_error("no pipes");
    process_ = fork();
    if (process_ == 0) {
        dup2(input[0], STDIN_FILENO);
        dup2(output[1], STDOUT_FILENO);
        execv(arguments[0], arguments.data());
        _exit(127);
    }
    // If the write end of output stayed open here, readLine would hang after the server's death
    // instead of seeing the end.
    close(input[0]);
    close(output[1]);
    to_ = fdopen(input[1], "w");
    from_ = fdopen(output[0], "r");
    std::string ready = readLine();
    // The first start passes port 0 and learns the real one here; a later restart passes that
    // number again.
    if (std::sscanf(ready.c_str(), "ok port=%d", &port_) != 1) throw std::runtime_error("no tessora-server: " + ready);
}

void ServerProcess::kill() {
    // With a process id of 0 the signal would go to the whole process group, the test included.
    if (process_ == 0) return;
    ::kill(process_, SIGKILL);
    waitpid(process_, nullptr, 0);
    process_ = 0;
    fclose(to_);
    fclose(from_);
}

bool ServerProcess::waitForEnd(int seconds) {
    // Polls every 10 ms, so 2 seconds make 200 tries.
    for (int i = 0; i < seconds * 100; ++i) {
        if (waitpid(process_, nullptr, WNOHANG) == process_) {
            process_ = 0;
            fclose(to_);
            fclose(from_);
            return true;
        }
        usleep(10'000);
    }
    return false;
}

std::string ServerProcess::command(const std::string& line) {
    std::fputs((line + "\n").c_str(), to_);
    std::fflush(to_);
    return readLine();
}

std::string ServerProcess::readLine() {
    char line[4096];
    if (!std::fgets(line, sizeof line, from_)) return "";
    return std::string(line, std::string_view(line).find('\n'));
}

}
