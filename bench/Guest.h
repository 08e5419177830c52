#pragma once

#include <chrono>
#include <filesystem>
#include <string>
#include <vector>

#include <sys/types.h>

namespace tess::bench {

// A guest who has signed in before, on a server of this run. He plays the whole program, with the driver's commands.
class Guest {
public:
    Guest();
    ~Guest();
    Guest(const Guest&) = delete;

    // The answers to the commands, one a line. Throws when one fails.
    std::vector<std::string> play(const std::string& commands) const;
    double secondsFor(const std::string& commands) const;    // from the start of the program to the last answer

private:
    const std::filesystem::path folder_;
    mutable std::chrono::steady_clock::time_point answered_;
    std::string address_;
    pid_t server_ = -1;
};

}
