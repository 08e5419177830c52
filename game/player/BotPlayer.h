#pragma once

#include "engine/net/NetworkView.h"

namespace tess {

// The NetworkPlayer of a bot's avatar. It belongs to no client; its name and properties come with the avatar.
class BotPlayer : public NetworkPlayer {
public:
    explicit BotPlayer(const NetworkView& view);
    static std::string nameOf(const NetworkView& view);    // its nickname
    Ref<NetworkPlayer> realOwner;    // member whose client runs the bot
};

}
