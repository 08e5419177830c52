#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

namespace tess {

// Passes events between the members of rooms. It owns no socket and no thread: a front opens links, hands over what
// arrives on them, and calls tick(). Everything runs on the front's one thread.
class Relay {
public:
    // One connection, implemented by the front. send() and close() return at once and never call back into the relay;
    // close() ends the connection after what was sent, and closed() still follows.
    struct Link {
        virtual ~Link() = default;
        virtual void send(std::vector<uint8_t> message) = 0; // one binary message
        virtual void close() = 0;
    };
    // Account id of a player who proves himself by a token of the game server; none when he doesn't.
    using Authenticate = std::function<std::optional<int64_t>(const std::string& id, const std::string& token)>;
    using Clock = std::function<double()>; // seconds, never going back

    static constexpr size_t maxMessage = 64 * 1024; // longer ones need not be read to their end

    Relay(Authenticate authenticate, Clock clock);
    ~Relay();

    void opened(Link& link);
    void received(Link& link, std::span<const uint8_t> message);
    void closed(Link& link); // the link is not used afterwards
    void tick();             // a few times a second: time-outs, pings

private:
    class Rooms;
    std::unique_ptr<Rooms> rooms_;
};

} // namespace tess
