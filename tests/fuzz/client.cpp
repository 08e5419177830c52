#include "engine/base/Log.h"
#include "engine/scene/World.h"
#include "tests/fuzz/samples.h"
#include "tests/net/TestPlayer.h"

#include <deque>

using namespace tess;

namespace {

struct Script : Connection {
    std::deque<Bytes> messages;
    void send(Bytes) override {}
    std::optional<Event> next() override {
        if (messages.empty()) return {};
        Event event{std::move(messages.front())};
        messages.pop_front();
        return event;
    }
};

}

extern "C" size_t LLVMFuzzerCustomMutator(uint8_t* data, size_t size, size_t most, unsigned int seed) {
    return mutate(data, size, most, seed, [](const Bytes& event, int) { return event; });
}

// A client in a room with an object of its own hears whatever comes.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    setLogEcho(LogEcho::nothing);
    World world;
    TestPlayer player("ann", 1);
    player.realtime.connector = [&](const RelayAddress&) {
        auto script = std::make_unique<Script>();
        ByteWriter room;
        wire::write(room, wire::Welcome{"1"});
        wire::write(room,
                    wire::Entered{true, "room", {}, {}, 1, 1, 0, 0, 1, {{1, "1", "ann", {}}, {2, "2", "bob", {}}}, {}});
        wire::write(room, wire::Create{2, 0, 2001, "puppet", {}, noRotation, {0}});
        script->messages.push_back(room.take());
        script->messages.emplace_back(data, data + size);
        return script;
    };
    player.realtime.connect("1");
    if (size > 0) player.realtime.dispatch();
    return 0;
}
