#pragma once

#include "engine/net/Connection.h"
#include "services/front/Front.h"
#include "tests/services/smallCatalogue.h"

#include <thread>

namespace tess {

// A relay on a free port of this machine that takes every login, in the process of the test.
class RelayServer {
public:
    explicit RelayServer(FrontOptions options = {}) : front_(withFreePort(std::move(options)), game_, relay_) {}
    ~RelayServer() {
        front_.stop();
        thread_.join();
    }
    uint16_t port() const { return front_.port(); }

private:
    static FrontOptions withFreePort(FrontOptions options) {
        options.port = 0;
        return options;
    }
    GameServer game_{":memory:", smallCatalogue()};
    Relay relay_{[](const std::string& id, auto&, auto&) { return std::optional<int64_t>(std::stoll(id)); }, steadyTime};
    Front front_;
    std::thread thread_{[this] { front_.run(); }};
};

}
