#pragma once

#include <cstdint>
#include <memory>
#include <thread>

namespace tess::bench {

// The least that any relay costs: a WebSocket server whose connections come in groups. It passes each message of a
// connection to the others of its group, as it is.
class BareServer {
public:
    explicit BareServer(size_t groupSize);
    ~BareServer();

    uint16_t port() const;
    std::thread& thread() { return thread_; }

private:
    struct State;
    std::unique_ptr<State> state_;
    std::thread thread_;
};

}
