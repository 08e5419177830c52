#pragma once

#include "services/gameserver/Account.h"
#include "services/gameserver/parameters.h"

namespace tess {

enum class HttpMethod { get, post };

// A request of a signed-in player, within a transaction of its own.
struct Call {
    Account& account;
    const Parameters& sent;
    int64_t time;    // Unix seconds
    const std::string& signingKey;

    // For purchases: the balance, then `fields`. A refused one changes nothing at the game.
    std::string purchase(bool done, std::vector<std::string> fields) const;
};

struct Operation {
    int64_t code;
    HttpMethod method;
    std::string (*run)(Call& call);    // answers the text that the game reads
};

const Operation* findOperation(int64_t code, HttpMethod method);

std::string changeItems(Call& call);
std::string rename(Call& call);
std::string notePresence(Call& call);

}
