#pragma once

#include "engine/net/NetworkView.h"

namespace tess {

// The NetworkPlayer of a bot's avatar. It belongs to no client; its name and properties come with the avatar.
class BotPlayer : public NetworkPlayer {
public:
    explicit BotPlayer(const NetworkView& view);
    // Its nickname, which is also its key in the properties of the room.
    static std::string nameOf(const NetworkView& view);
    static constexpr std::string_view prefix = "bot@";    // of all nicknames of bots
    Ref<NetworkPlayer> realOwner;                         // member whose client runs the bot
};

}
