#include "services/gameserver/operations.h"

#include <algorithm>
#include <sstream>

// Friendships, social missions, the lists of the best players, and the actions of moderators.
namespace tess {

namespace {

constexpr int64_t mostListed = 300;      // rows in an answer, since a player can have any number of requests for friendship
constexpr size_t mostAtOnce = 100;       // names or ids in one request
constexpr int64_t mostQuestions = 50;    // open requests for friendship that one player can have sent

// Relations between two players, as the game reads them. `tooMany` only answers a request.
enum Relation { asks = 0, isFriend = 1, none = 2, isAsked = 3, tooMany = 4 };

std::vector<std::string> pieces(const std::string& text, char separator) {
    std::vector<std::string> pieces;
    std::istringstream stream(text);
    for (std::string piece; pieces.size() < mostAtOnce && std::getline(stream, piece, separator);) pieces.push_back(piece);
    return pieces;
}

// Adds a player to the list. In "1abc^17", account 17 is a friend (1) with the id "abc" on the platform.
void addFriend(std::string& list, int relation, std::string_view uid, int64_t account) {
    list += (list.empty() ? "" : "^") + std::to_string(relation);
    list += uid;
    list += '^' + std::to_string(account);
}

// The bare number of a VK player can be the number of another account, which counts first.
std::optional<int64_t> accountOf(Database& database, const std::string& user) {
    return database.number("SELECT id FROM accounts WHERE id = ?1 OR uid = ?1 ORDER BY id = ?1 DESC", user);
}

}

std::string tellFriends(Call& call) {
    std::string list;
    auto rows = call.account.database().query(
        "SELECT id, uid, accepted, asker = ?1 FROM friendships JOIN accounts ON id = iif(asker = ?1, asked, asker) "
        "WHERE asker = ?1 OR asked = ?1 ORDER BY accepted DESC, id LIMIT ?2",
        call.account.id(), mostListed);
    while (rows.next())
        addFriend(list, rows.number(2) ? isFriend : rows.number(3) ? isAsked : asks, rows.text(1), rows.number(0));
    return list;
}

// Friends on a network become friends in the game, too. Guests belong to no network.
std::string findFriends(Call& call, const std::string& uids) {
    std::string list = tellFriends(call);
    for (const std::string& uid : pieces(uids, '^')) {
        if (uid.starts_with("mob@")) continue;
        auto account = call.account.database().number("SELECT id FROM accounts WHERE uid = ?1", uid);
        if (account && *account != call.account.id()) addFriend(list, isFriend, uid, *account);
    }
    return list;
}

std::string tellNames(Call& call, const std::string& accounts) {
    std::vector<Json> names;
    for (const std::string& piece : pieces(accounts, ',')) {
        const int64_t id = wholeNumber(piece).value_or(0);
        auto name = call.account.database().text("SELECT name FROM accounts WHERE id = ?1", id);
        if (name) names.push_back(Json::object({{"id", piece}, {"name", *name}}));
    }
    return Json::object({{"p", names}}).write();
}

// Two players who have asked each other become friends at once.
std::string askFriend(Call& call, int64_t other) {
    Database& database = call.account.database();
    const int64_t self = call.account.id();
    if (other == self || !database.number("SELECT id FROM accounts WHERE id = ?1", other)) return std::to_string(none);
    if (database.run("UPDATE friendships SET accepted = 1 WHERE asker = ?2 AND asked = ?1", self, other))
        return std::to_string(isFriend);
    if (database.number("SELECT accepted FROM friendships WHERE asker = ?1 AND asked = ?2", self, other) == 1)
        return std::to_string(isFriend);
    if (*database.number("SELECT count(*) FROM friendships WHERE asker = ?1 AND NOT accepted", self) >= mostQuestions)
        return std::to_string(tooMany);
    database.run("INSERT OR IGNORE INTO friendships (asker, asked) VALUES (?1, ?2)", self, other);
    return std::to_string(isAsked);
}

std::string answerFriend(Call& call, int64_t other, int64_t relation) {
    Database& database = call.account.database();
    const int64_t self = call.account.id();
    if (relation == isFriend) {
        const bool done = database.run("UPDATE friendships SET accepted = 1 WHERE asker = ?2 AND asked = ?1", self, other);
        return std::to_string(done ? isFriend : none);
    }
    database.run("DELETE FROM friendships WHERE (asker = ?1 AND asked = ?2) OR (asker = ?2 AND asked = ?1)", self, other);
    return std::to_string(none);
}

// Social missions and tasks of partners. Guests belong to no network, so they have no social missions.

std::string setViralState(Call& call, int64_t event, int64_t state) {
    constexpr int64_t all = 0x1FFFF;
    call.account.set(Entry::viralState, (call.account.get(Entry::viralState) | state) & all);
    return tellViralState(call, event);
}

std::string tellViralState(Call& call, int64_t) {
    return Json::object({{"value", call.account.get(Entry::viralState)}}).write();
}

std::string noteSocialMission(Call& call, int64_t mission) {
    const auto missions = call.catalogue["socialQuest"]["missions"].as<int64_t>();
    const std::string uid = *call.account.database().text("SELECT uid FROM accounts WHERE id = ?1", call.account.id());
    if (uid.starts_with("mob@") || mission < 0 || mission >= missions) return "0";
    call.account.set(Entry::socialMissions, call.account.get(Entry::socialMissions) | int64_t(1) << mission);
    return "1";
}

std::string takeSocialReward(Call& call) {
    const Json& quest = call.catalogue["socialQuest"];
    const int64_t all = (int64_t(1) << quest["missions"].as<int64_t>()) - 1;
    if (call.account.get(Entry::socialReward) || call.account.get(Entry::socialMissions) != all) return "0";
    call.account.set(Entry::socialReward, 1);
    call.account.earn(quest["money"].as<int64_t>());
    for (const Json& thing : quest["things"]) give(call.account, call.catalogue, thing.text());
    return "ok";
}

std::string tellBest(Call& call, const std::string& ranking) {
    std::vector<Json> best;
    auto tell = [&](Database::Rows rows) {
        while (rows.next())
            best.push_back(Json::object({{"uid", rows.text(0)}, {"name", rows.text(1)}, {"exp", rows.number(2)}}));
    };
    Database& database = call.account.database();
    if (ranking == "frags")
        tell(database.query("SELECT uid, name, frags FROM accounts WHERE NOT banned ORDER BY frags DESC LIMIT 300"));
    else
        tell(database.query(
            "SELECT uid, name, experience FROM accounts WHERE NOT banned ORDER BY experience DESC LIMIT 300"));
    return Json::object({{"data", best}}).write();
}

void banAccount(Account& account) {
    account.set(Entry::banned, 1);
    passClanOn(account);
}

std::string ban(Call& call, const std::string& user) {
    const auto victim = accountOf(call.account.database(), user);
    if (!call.account.get(Entry::moderType) || !victim || *victim == call.account.id()) return "0";
    Account account(call.account.database(), *victim);
    banAccount(account);
    call.dismissals.push_back({*victim, false});
    return "1";
}

std::string tellBan(Call& call, const std::string& user, int64_t) {
    const auto account = accountOf(call.account.database(), user);
    return account && Account(call.account.database(), *account).isBanned() ? "1" : "0";
}

std::string kick(Call& call, const std::string& user) {
    const auto victim = accountOf(call.account.database(), user);
    if (!call.account.get(Entry::moderType) || !victim || *victim == call.account.id()) return "0";
    call.dismissals.push_back({*victim, true});
    return "1";
}

}
