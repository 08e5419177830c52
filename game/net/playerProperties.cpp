#include "game/net/playerProperties.h"

#include "engine/net/Realtime.h"
#include "game/core/Tess.h"
#include "game/core/shownName.h"
#include "game/net/OnlineManager.h"
#include "game/platform/IPlatform.h"
#include "game/server/GameParamsScript.h"
#include "game/server/ServerScript.h"
#include "game/server/login.h"

namespace tess {

Table playerProperties() {
    const GameParamsScript& player = *Tess::GPS;
    std::string name = ownName();
    if (player.clan) name = nameWithClan(name, player.clan->shortName);
    Table properties{{"@skin", player.numSkinsCharacters[player.shownCharacter()]},
                     {"@clothes", player.playerClothesStr()},
                     {"@person", player.playerId},
                     {"@name", name},
                     {"sn", static_cast<int>(Tess::SN->platform())},
                     {"l", static_cast<int16_t>(player.playerLevel)},
                     {"sig", BuildOnlineSig(name + onlineVersion)},
                     {"clan", player.clan ? Value(player.clan->id) : Value()}};
    // These keys describe the avatar of the last battle, such as its side and its kills.
    for (const auto& [key, _] : realtime().player().properties) {
        if (key.starts_with('@') && !properties.contains(key)) properties.set(key, Value());
    }
    return properties;
}

std::vector<std::pair<std::string, std::string>> realtimeCredentials() {
    return {{"id", std::to_string(Tess::GPS->playerId)},
            {"uid", Tess::SN->playerUID},
            {"token", Tess::SS->secret_token.value_or("")},
            {"v", onlineVersion}};
}

// Browsers have the same version, so that all players meet.
std::string realtimeVersion() { return std::string(onlineVersion) + "m"; }

std::string BuildOnlineSig(std::string text) {
    for (size_t i = 0; i < text.size(); ++i)
        text[i] = static_cast<char>('!' + (static_cast<uint8_t>(text[i]) * 31 + i * 17) % 94);
    return text;
}

}
