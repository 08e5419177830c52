#pragma once

#include "engine/net/NetworkView.h"

namespace tess {

// Whose a bot's avatar is: nobody who sits at a client. Its name and properties come with the avatar.
class BotPlayer : public NetworkPlayer {
public:
    explicit BotPlayer(const NetworkView& view);
    Ref<NetworkPlayer> realOwner;    // whose client runs it
};

}
