/*
 * Holds the settings of bots as a resource whose loaded() throws for a slice of 0 or less, so that
 * such a configuration isn't accepted.
 */
#pragma once

#include "engine/base/Type.h"

namespace tess {

// The names, characters and aim of bots.
class BotConfig : public Resource {
    RECORD(BotConfig, Resource)

public:
    float slice = 100;
    List<std::string> botNames;
    List<int> allowedListCharacters;
    float lostFocusAngle = 15;
    float rotationXTime = 128;

    void loaded() override {
        if (slice <= 0) throw std::invalid_argument("slice has to be above 0");
    }
};

}
