#pragma once

#include "engine/base/Allowance.h"
#include "engine/wire/messages.h"
#include "services/relay/Relay.h"
#include "services/relay/limits.h"

#include <map>
#include <stdexcept>

namespace tess::relay {

class Room;

// Ends the connection of the client that caused it.
struct BrokenRule : std::runtime_error {
    using std::runtime_error::runtime_error;
};

// Reads the parts of a message one after the other.
class Incoming {
public:
    explicit Incoming(ByteView message) : message_(message), reader_(message) {}

    bool atEnd() const { return reader_.left() == 0; }
    wire::Kind kind() {
        start_ = reader_.position();
        return reader_.read<wire::Kind>();
    }
    template<class Part>
    Part read() {
        return wire::read<Part>(reader_);
    }
    // The packed form of the last part.
    ByteView packed() const { return message_.subspan(start_, reader_.position() - start_); }

private:
    ByteView message_;
    ByteReader reader_;
    size_t start_ = 0;
};

// A connection of a client. Messages to the client are collected and sent together.
class Session {
public:
    Session(Relay::Link& link, double now, std::vector<Session*>& waiting)
        : link(link), address(link.address()), openedAt(now), heardAt(now), spokeAt(now), waiting_(waiting) {}

    Relay::Link& link;
    const std::string address;
    const double openedAt;
    double heardAt, spokeAt;    // a pong sets only `heardAt`
    bool ended = false;
    std::string version, userId, nickname;    // `userId` is empty before the login
    int64_t account = 0;                      // `userId` as a number
    Room* room = nullptr;
    int32_t actor = 0;
    Allowance bytes{limits::bytesPerSecond, limits::bytesAtOnce};
    Allowance events{limits::eventsPerSecond, limits::eventsAtOnce};

    bool isInLobby() const { return !ended && !userId.empty() && !room; }

    template<class Message>
    void send(const Message& message) {
        ByteWriter packed;
        wire::write(packed, message);
        pass(packed.data());
    }
    void pass(ByteView event);
    void passStream(const wire::Stream& stream, ByteView event);
    void flush();
    void end();                        // closes the link after sending what is queued
    void replace(wire::Reason why);    // ends the session without giving up its place, which is the room's affair

private:
    struct HeldRecord {
        int32_t sender, time;
        wire::Record record;
    };

    std::vector<Session*>& waiting_;
    ByteWriter out_;
    std::map<uint16_t, HeldRecord> heldRecords_;    // the newest record of each object, while the link is too slow
};

}
