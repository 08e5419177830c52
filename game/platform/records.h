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
    int id = 0;         // the account; 0 when unknown
    std::string uid;    // id on the platform
    std::string name;
    std::string avatarUrl;
    Asset<Texture> tx;
    enum Relation {
        asks = 0,
        isFriend = 1,
        rejected = 2,
        isAsked = 3
    };    // asks: this player asks for friendship; isAsked: he was asked for it
    int relation = asks;
};
using FriendCallback = std::function<void(const List<Asset<FriendRecord>>& friends)>;

// A social mission, and the reward for all of them.
struct SnMissionDesc {
    int id = 0;    // the first mission has the id 1
    std::string name;
    std::string url;
};
struct SocialQuest {
    std::string money, gold;
    List<std::pair<int, int>> bonus;    // items and their numbers
};

// Tasks of the game's partners. The state has a bit for each completed one.
struct ViralEvent {
    static constexpr int allDone = 0x1FFFF, tasks = 0xFFFF;    // the bits above `tasks` mean that the bonus was taken
    int gold = 20;
    int state = 0;
};

// Pictures and texts for the game's posts on a network.
class SNViral : public Resource {
    RECORD(SNViral, Resource)

public:
    std::string group_url;
    // The network's names of pictures. Lists are indexed by number, and their last picture stands for all higher numbers.
    std::string inviteImage, mission_passed;
    List<std::string> rank, weapon, item, spec;
};

}
