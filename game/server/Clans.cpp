/*
 * Turns the game server's JSON about clans into plain structures. parse() also remembers its
 * result in _list, which checkShortName() searches and forget() shortens, so both refer to the
 * last list that was read successfully. The clan in the login reply takes the same path through
 * parseClan() into the profile.
 */
#include "game/server/Clans.h"

#include "engine/base/Json.h"
#include "engine/base/utf8.h"
#include "game/core/Tess.h"
#include "game/server/GameParamsScript.h"
#include "game/server/ServerScript.h"
#include "game/server/login.h"

#include <algorithm>
#include <charconv>

namespace tess {

namespace {

// The server sends numbers as numbers or as texts.
int numberIn(const Json& object, std::string_view key) {
    // The whole text must be a number that fits an int: "12" gives 12, while "", "12a" and "1.5"
    // throw.
    const std::string text = object[key].text();
    int number = 0;
    const char* end = text.data() + text.size();
    if (auto [stop, error] = std::from_chars(text.data(), end, number); error != std::errc() || stop != end)
        throw JsonError(std::string(key) + " is no whole number");
    return number;
}

const LoginPart part("clan", [](const Json& clan) {
    // Null leaves the clan in the profile as it is.
    if (!clan.isNull()) Tess::GPS->clan = Clans::parseClan(clan);
});

}

bool ClanInfo::isOwnedByCurrentPlayer() const { return owner == Tess::SS->serverId(); }

ClanInfo Clans::parseClan(const Json& clan) {
    // The type isn't read and stays 0.
    return {.id = numberIn(clan, "id"),
            .name = clan["name"].text(),
            .shortName = clan["sname"].text(),
            .players = numberIn(clan, "players"),
            .frags = numberIn(clan, "frags"),
            .kills = numberIn(clan, "kills"),
            .owner = numberIn(clan, "owner"),
            .home = clan["home"].text(),
            .wins = numberIn(clan, "wins"),
            .loses = numberIn(clan, "loses")};
}

List<ClanInfo> Clans::parse(const Json& list) {
    List<ClanInfo> clans;
    for (const Json& clan : list) clans.push_back(parseClan(clan));
    // The list is replaced only after every clan has been parsed, so an exception keeps the
    // previous one.
    return _list = clans;
}

std::map<int, bool> Clans::parseXRef(const Json& list) {
    std::map<int, bool> applied;
    // Clans without an application have no entry at all, rather than a false one.
    for (const Json& order : list) applied[numberIn(order, "clan")] = true;
    return applied;
}

List<ClanMember> Clans::parseMembers(const Json& list) {
    List<ClanMember> members;
    for (const Json& one : list) {
        // Nameless entries are skipped before their numbers are read, so these can't make the
        // whole list fail.
        if (one["name"].isNull()) continue;
        ClanMember member{.id = numberIn(one, "player"), .name = one["name"].text(), .uid = one["uid"].text()};
        if (one.has("type")) member.type = numberIn(one, "type");
        const int kills = numberIn(one, "kills"), deaths = numberIn(one, "dead");
        // 30 kills and 20 deaths give 1.5. Without a death the ratio stays 0, however many kills
        // there are.
        if (deaths >= 1) member.prc = static_cast<float>(kills) / static_cast<float>(deaths);
        members.push_back(member);
    }
    return members;
}

bool Clans::checkShortName(const std::string& tag) {
    // Tags that differ only in case count as the same.
    return std::ranges::none_of(_list, [&](const ClanInfo& clan) { return upperCase(clan.shortName) == upperCase(tag); });
}

void Clans::forget(int clan) {
    std::erase_if(_list, [clan](const ClanInfo& listed) { return listed.id == clan; });
}

}
