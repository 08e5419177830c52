#pragma once

#include "engine/base/List.h"

#include <map>
#include <string>

namespace tess {

class Json;

struct ClanInfo {
    int id = 0;
    std::string name;
    std::string shortName;    // the tag before the names of its members
    int players = 0, frags = 0, kills = 0, type = 0;
    int owner = 0;       // the leader's account
    std::string home;    // address of a web page
    int wins = 0, loses = 0;

    bool isOwnedByCurrentPlayer() const;
};

struct ClanMember {
    static constexpr int joined = 1;    // any other type is an application for membership

    int id = 0;    // account of the member
    std::string name, uid;
    float prc = 0;    // kills per death
    int type = joined;
};

// Reads the game server's answers about clans. A broken answer throws and changes nothing.
class Clans {
public:
    static ClanInfo parseClan(const Json& clan);
    static List<ClanInfo> parse(const Json& list);
    static std::map<int, bool> parseXRef(const Json& list);    // clans that the player has applied to
    static List<ClanMember> parseMembers(const Json& list);
    static bool checkShortName(const std::string& tag);    // true when no clan of the last list has this tag
    static void forget(int clan);                          // in the last list: the clan is deleted, or has another tag

private:
    static inline List<ClanInfo> _list;
};

}
