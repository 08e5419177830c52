#pragma once

#include "services/gameserver/protocol.h"

#include <cstdio>
#include <filesystem>

namespace tess {

// A tessora-server of a test, on a free port and with a data folder of its own.
class ServerProcess {
public:
    explicit ServerProcess(std::vector<std::string> options = {});
    ~ServerProcess();
    ServerProcess(const ServerProcess&) = delete;

    std::string address(std::string_view path) const {
        return "http://127.0.0.1:" + std::to_string(port_) + std::string(path);
    }
    uint16_t port() const { return static_cast<uint16_t>(port_); }
    std::string command(const std::string& line);    // answers "ok …" or "error …"

    void kill();       // in the middle of whatever it does
    void restart();    // after that, with the same port and data
    bool waitForEnd(int seconds);

    const std::filesystem::path folder;

private:
    std::string readLine();

    const std::vector<std::string> options_;
    int port_ = 0;
    pid_t process_ = 0;
    FILE *to_ = nullptr, *from_ = nullptr;
};

}
