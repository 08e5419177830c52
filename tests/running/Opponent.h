#pragma once

#include "engine/net/Realtime.h"
#include "engine/net/ViewStream.h"
#include "engine/scene/World.h"

#include "tests/services/ServerProcess.h"

#include <random>

namespace tess {

// A member of a room who speaks the protocol well and means no good: he calls everything that can be called, with right and
// with impossible values, on all objects that he hears of.
class Opponent {
public:
    explicit Opponent(const ServerProcess& server);    // signs in as a guest and enters a room that is there

    void attack(double seconds);
    bool isConnected() const { return realtime_.connected(); }
    bool hasAvatars = true;    // otherwise he has nothing that could hurt others

private:
    void enterAnyRoom(const std::string& version);
    Value anything(Value::Kind kind);
    Value anything() { return anything(static_cast<Value::Kind>(random_() % 19)); }
    Table properties(std::initializer_list<const char*> keys);
    void act();

    Realtime realtime_;
    World world_;
    std::mt19937 random_{1};
    size_t calls_ = 0;
};

}
