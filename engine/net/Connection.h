#pragma once

#include "engine/base/Bytes.h"

#include <functional>
#include <memory>
#include <optional>
#include <string>

namespace tess {

// Why a connection ended, as listeners get it.
enum class ConnectionEnd : int { unreachable = 1, lost = 2, silence = 3, refused = 4, closedByServer = 1043 };

// A connection to the relay. It works in the background, since the game may stand still for a minute while it loads. All
// functions return at once and are called on the main thread.
class Connection {
public:
    struct Event {
        Bytes message;    // empty when the connection has ended
        ConnectionEnd end{};
        double at = 0;    // steadyTime() of its arrival
    };

    virtual ~Connection() = default;    // hangs up after what was sent
    virtual void send(Bytes message) = 0;
    virtual std::optional<Event> next() = 0;
    virtual void cut(double /*seconds*/) {}    // for tests: falls silent for so long, without closing
};

// Seconds of a clock that runs evenly and is the same on all threads.
double steadyTime();

// Address of the relay; "wss://…" means encryption.
struct RelayAddress {
    std::string url = "ws://127.0.0.1:4774/realtime";
    std::string certificates;            // a file with those to trust besides the system's
    bool unencryptedAnywhere = false;    // otherwise only on this machine
};

// Throws for an address that can't be used.
std::unique_ptr<Connection> connectTo(const RelayAddress& address);

}
