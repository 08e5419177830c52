#include "engine/app/Driver.h"

#include "engine/base/Log.h"

#include <cerrno>
#include <cstdio>
#include <map>
#include <poll.h>
#include <unistd.h>

namespace tess {

namespace {

std::map<std::string, Driver::Command>& commands() {
    static auto& commands = *new std::map<std::string, Driver::Command>;
    return commands;
}

}

void Driver::add(const std::string& name, Command command) { commands()[name] = command; }

std::string takeWord(std::string& text) {
    size_t end = std::min(text.find(' '), text.size());
    std::string word = text.substr(0, end);
    text.erase(0, std::min(text.find_first_not_of(' ', end), text.size()));
    return word;
}

void Driver::step(bool frameEnd) {
    if (!frameEnd) read();
    // Commands that need no frame run one after the other without a pause.
    while (true) {
        if (!running_) {
            if (lines_.empty() || frameEnd) return;
            std::string line = std::move(lines_.front());
            lines_.pop_front();
            std::string name = takeWord(line);
            auto command = commands().find(name);
            if (command == commands().end()) {
                std::string known;
                for (const auto& [other, run] : commands()) known += " " + other;
                reply("error there is no command " + name + "; there are" + known);
                continue;
            }
            answer_.clear();
            running_ = command->second(std::move(line), answer_);
        } else if ((running_.wait().what == Wait::For::frameEnd) != frameEnd) {
            return;
        }
        try {
            running_.step();
            if (!running_.finished()) return;
            reply(answer_.empty() ? "ok" : "ok " + answer_);
        } catch (const std::exception& error) {
            reply(std::string("error ") + error.what());
        }
        running_ = {};
    }
}

void Driver::read() {
    pollfd input{STDIN_FILENO, POLLIN, 0};
    while (!ended_ && poll(&input, 1, 0) > 0) {
        char bytes[4096];
        ssize_t count = ::read(STDIN_FILENO, bytes, sizeof bytes);
        if (count < 0 && errno == EAGAIN) break;
        if (count <= 0) ended_ = true;
        unread_.append(bytes, std::max<ssize_t>(count, 0));
    }
    for (size_t end; (end = unread_.find('\n')) != std::string::npos; unread_.erase(0, end + 1)) {
        if (end > 0) lines_.push_back(unread_.substr(0, end));
    }
}

void Driver::reply(std::string text) {
    for (char& letter : text) {
        if (letter == '\n') letter = ' ';
    }
    std::printf("%s\n", text.c_str());
    std::fflush(stdout);
}

}
