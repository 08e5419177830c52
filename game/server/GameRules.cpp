#include "game/server/GameRules.h"

#include "engine/base/Json.h"
#include "game/core/TryConvert.h"

namespace tess {

void GameRules::readInfection(const Json& settings) {
    auto read = [&](const char* key, auto& into) {
        const Json* value = settings.find(key);
        if (!value) return;
        if constexpr (std::is_same_v<decltype(into), List<int>&>) {
            into.clear();
            for (const Json& number : *value) into.push_back(TryConvert::ToInt(number.text()));
        } else if constexpr (std::is_same_v<decltype(into), float&>) {
            into = TryConvert::ToFloat(value->text());
        } else {
            into = TryConvert::ToInt(value->text());
        }
    };
    read("slow", slowMoTime);
    read("respZ", timeZombieResp);
    read("regen", regeneration);
    read("timeNext ", nextMapTime);    // the server's key really ends with a blank
    read("zdiv", zDiv);
    read("MaxCZP", maxCountPlayerToEvent);
    read("ProbSZP", chancToEvent);
}

}
