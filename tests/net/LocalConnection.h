/*
 * Joins a client to a Relay in the same process by plain calls. Each message is handed over
 * directly with a ping after it, and what the relay sends back waits in the link until next takes
 * it.
 */
#pragma once

#include "engine/net/Connection.h"
#include "services/relay/Relay.h"

#include <deque>

namespace tess {

// A connection without a network: what is sent is at the relay on return.
class LocalConnection final : public Connection {
public:
    explicit LocalConnection(Relay& relay) : relay_(relay) { relay_.opened(link_); }
    ~LocalConnection() override { relay_.closed(link_); }

    void send(Bytes message) override {
        relay_.received(link_, message);
        ByteWriter ping;
        wire::write(ping, wire::Ping{steadyTime()});
        relay_.received(link_, ping.data());
    }
    std::optional<Event> next() override {
        if (link_.events.empty()) return {};
        Event event = std::move(link_.events.front());
        link_.events.pop_front();
        return event;
    }
    void breakOff() { link_.close(); }

private:
    struct Link : Relay::Link {
        void send(Bytes message) override { events.push_back({std::move(message), {}, steadyTime()}); }
        // The end goes behind messages that are still waiting, so next gives those first.
        void close() override { events.push_back({{}, ConnectionEnd::lost}); }
        std::deque<Event> events;
    };
    Relay& relay_;
    Link link_;
};

}
