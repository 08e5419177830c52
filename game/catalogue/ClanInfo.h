#pragma once

#include <string>

namespace tess {

struct ClanInfo {
    int id = 0;
    std::string name;
    std::string shortName;    // stands before its members' names
    int players = 0, frags = 0, kills = 0, type = 0;
    int owner = 0;       // an account
    std::string home;    // a page in the web
    int wins = 0, loses = 0;
};

}
