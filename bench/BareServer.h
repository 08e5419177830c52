#pragma once

#include <cstdint>
#include <memory>
#include <thread>

namespace tess::bench {

// A WebSocket server that knows nothing but this: connections come in groups, and what one of a group says goes to the
// others as it is. What any relay costs at the least.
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
