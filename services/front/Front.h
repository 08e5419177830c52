#pragma once

#include "services/gameserver/GameServer.h"
#include "services/relay/Relay.h"

#include <functional>
#include <limits>
#include <memory>

namespace tess {

// What answers below /networks/, where somebody plays the social networks.
struct NetworkQuestion {
    std::string path, query, body, origin;
};
struct NetworkAnswer {
    std::string text, kind;
    bool isRefused = false;
};

struct FrontOptions {
    std::string address = "127.0.0.1";        // to listen on
    uint16_t port = protocol::defaultPort;    // 0: any free one
    std::filesystem::path assets;
    std::filesystem::path page;    // the game for browsers, if it is there
    std::function<NetworkAnswer(const NetworkQuestion& question)> networks;
    std::filesystem::path certificate, key;    // PEM files
    bool unencrypted = false;                  // also for other machines; without it they need a certificate
    double endAfter = std::numeric_limits<double>::infinity();    // seconds without a game
};

// The one port of the services. It passes requests to the game server, hands out the asset files, and connects the relay
// with its WebSockets; all that the relay does runs on the thread of run().
class Front {
public:
    Front(FrontOptions options, GameServer& game, Relay& relay);
    ~Front();

    uint16_t port() const;
    void run();     // until stop(), or until `endAfter`
    void stop();    // from any thread

    struct State;

private:
    std::unique_ptr<State> state_;
};

}
