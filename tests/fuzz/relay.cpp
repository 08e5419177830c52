#include "services/relay/Relay.h"
#include "engine/base/Log.h"
#include "tests/fuzz/samples.h"

using namespace tess;

namespace {

struct Member : Relay::Link {
    void send(std::vector<uint8_t>) override {}
    void close() override {}
};

template<class... Parts>
void say(Relay& relay, Member& member, const Parts&... parts) {
    ByteWriter message;
    (wire::write(message, parts), ...);
    relay.received(member, message.data());
}

}

extern "C" size_t LLVMFuzzerCustomMutator(uint8_t* data, size_t size, size_t most, unsigned int seed) {
    return mutate(data, size, most, seed, [](const Bytes& event, int sender) {
        ByteWriter message;
        message.write(static_cast<uint8_t>(sender));
        message.write(static_cast<uint16_t>(event.size()));
        message.write(ByteView(event));
        return message.take();
    });
}

// Two members of a room and a stranger say whatever comes: a byte for who, two for the length, then the message.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    setLogEcho(LogEcho::nothing);
    double now = 0;
    Relay relay([](const std::string& id, auto&, auto&) { return std::optional<int64_t>(id == "1" ? 1 : 2); },
                [&] { return now; });
    Member members[3];
    for (Member& member : members) relay.opened(member);
    for (int i = 0; i < 2; ++i) {
        say(relay, members[i], wire::Login{wire::protocol, "1", "", {{"id", std::to_string(i + 1)}}},
            wire::Enter{wire::How::joinOrCreate, "room", 0, {}, {}, {}, {}});
    }
    ByteReader input(ByteView(data, size));
    while (input.left() > 3) {
        int who = input.read<uint8_t>() % 3;
        Bytes message = input.readBytes(std::min<size_t>(input.read<uint16_t>(), input.left()));
        // Events need the right sender to get any further.
        int32_t sender = who + 1;
        if (message.size() > 4 && message[0] >= static_cast<int>(wire::Kind::setRoom)) std::memcpy(&message[1], &sender, 4);
        relay.received(members[who], message);
        now += 0.5;
        relay.tick();
    }
    for (Member& member : members) relay.closed(member);
    return 0;
}
