#pragma once

#include "services/gameserver/GameServer.h"
#include "services/relay/Relay.h"

#include <functional>
#include <limits>
#include <memory>

namespace tess {

// A request to a path below /networks/, and its answer.
struct NetworkQuestion {
    std::string path, query, body, origin;
};
struct NetworkAnswer {
    std::string text, kind;
    bool isRefused = false;
};

struct FrontOptions {
    std::string address = "127.0.0.1";        // to listen on
    uint16_t port = protocol::defaultPort;    // 0: any free port
    std::filesystem::path assets;
    std::filesystem::path page;    // the folder of the game for browsers, if there is one
    std::function<NetworkAnswer(const NetworkQuestion& question)> networks;
    std::filesystem::path certificate, key;                       // PEM files
    bool unencrypted = false;                                     // allows other machines to connect without a certificate
    double endAfter = std::numeric_limits<double>::infinity();    // after so many seconds without a game
};

// The one port of the services. It passes requests to the game server, hands out the asset files, and connects the relay with
// its WebSockets. The relay runs on the thread of run().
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
