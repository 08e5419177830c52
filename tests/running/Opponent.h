#pragma once

#include "engine/net/Realtime.h"
#include "engine/net/ViewStream.h"
#include "engine/scene/World.h"

#include <random>

namespace tess {

// A member of a room who speaks the protocol well and means no good: he calls everything that can be called, with right and
// with impossible values, on all objects that he hears of.
class Opponent {
public:
    Opponent(const std::string& relay, const std::string& id, const std::string& token);

    bool enterAnyRoom(const std::string& version);
    void attack(double seconds);
    bool isConnected() const { return realtime_.connected(); }
    bool hasAvatars = true;    // otherwise he has nothing that could hurt others

private:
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
