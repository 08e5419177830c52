#pragma once

#include "engine/base/Type.h"
#include "engine/graphics/Texture.h"

namespace tess {

enum class platformType { editor = 0, desktopStore = 1, mobile = 6, web = 7 };
enum class snType { none = 0, desktopStore = 1, vk = 2, ok = 3, fb = 4, mm = 5, gpg = 6, mobile = 7, ios = 8 };

// A player known through a social network or the game's own list of friends.
class FriendRecord : public Resource {
    RECORD(FriendRecord, Resource)

public:
    int id = 0;           // the account; 0 when it isn't known
    std::string uid;      // on the platform
    std::string name;
    std::string avatarUrl;
    Asset<Texture> tx;
    int relation = 0;     // 0 asks the player, 1 friend, 2 rejected, 3 asked by the player
};

}
