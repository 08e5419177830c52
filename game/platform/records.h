#pragma once

#include "engine/base/FieldType.h"
#include "engine/base/List.h"
#include "engine/base/Type.h"

namespace tess {

class Texture;

enum class platformType { editor = 0, desktopStore = 1, mobile = 6, web = 7 };
inline EnumNames enumNames(platformType) { return {{"editor", 0}, {"desktopStore", 1}, {"mobile", 6}, {"web", 7}}; }

enum class snType { none = 0, desktopStore = 1, vk = 2, ok = 3, fb = 4, mm = 5, gpg = 6, mobile = 7, ios = 8 };
inline EnumNames enumNames(snType) {
    return {{"desktopStore", 1}, {"vk", 2}, {"ok", 3}, {"fb", 4}, {"mm", 5}, {"gpg", 6}, {"mobile", 7}, {"ios", 8}};
}

// A player known through a social network or the game's own list of friends.
class FriendRecord : public Resource {
    RECORD(FriendRecord, Resource)

public:
    int id = 0;         // the account; 0 when it isn't known
    std::string uid;    // on the platform
    std::string name;
    std::string avatarUrl;
    Asset<Texture> tx;
    enum Relation {
        asks = 0,
        isFriend = 1,
        rejected = 2,
        isAsked = 3
    };    // asks: this one asks the player; isAsked: the player has asked him
    int relation = asks;
};
using FriendCallback = std::function<void(const List<Asset<FriendRecord>>& friends)>;

// A social mission, and the reward for all of them.
struct SnMissionDesc {
    int id = 0;    // from 1 on
    std::string name;
    std::string url;
};
struct SocialQuest {
    std::string money, gold;
    List<std::pair<int, int>> bonus;    // item and how many
};

// Tasks of the game's partners. The state has a bit for each completed one.
struct ViralEvent {
    static constexpr int allDone = 0x1FFFF, tasks = 0xFFFF;    // above the tasks: the bonus was taken
    int gold = 20;
    int state = 0;
};

// The game's own pages on a network.
class SNViral : public Resource {
    RECORD(SNViral, Resource)

public:
    std::string group_url;
    // The network's names of pictures. Lists are indexed by number, and their last picture stands for all higher numbers.
    std::string inviteImage, mission_passed;
    List<std::string> rank, weapon, item, spec;
};

}
