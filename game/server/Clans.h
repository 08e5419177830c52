#pragma once

#include "engine/base/List.h"

#include <map>
#include <string>

namespace tess {

class Json;

struct ClanInfo {
    int id = 0;
    std::string name;
    std::string shortName;    // stands before its members' names
    int players = 0, frags = 0, kills = 0, type = 0;
    int owner = 0;       // an account
    std::string home;    // a page in the web
    int wins = 0, loses = 0;

    bool isOwnedByCurrentPlayer() const;
};

struct ClanMember {
    static constexpr int joined = 1;    // whoever has another type still asks to be one

    int id = 0;    // the account
    std::string name, uid;
    float prc = 0;    // kills for each death
    int type = joined;
};

// What the game server tells of clans. A broken answer throws and changes nothing.
class Clans {
public:
    static ClanInfo parseClan(const Json& clan);
    static List<ClanInfo> parse(const Json& list);
    static std::map<int, bool> parseXRef(const Json& list);    // clans that the player has applied to
    static List<ClanMember> parseMembers(const Json& list);
    static bool checkShortName(const std::string& tag);    // whether no clan of the last list has it

private:
    static inline List<ClanInfo> _list;
};

}
