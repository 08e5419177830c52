#include "engine/base/utf8.h"
#include "services/gameserver/PlayTime.h"
#include "services/gameserver/names.h"
#include "services/gameserver/operations.h"

#include <algorithm>

// Clans: founding, joining, leading and leaving, and the results of wars.
namespace tess {

namespace {

constexpr int64_t mostMembers = 100;
constexpr size_t mostListed = 300;
constexpr int64_t warLength = 900;    // seconds; one room has at most one war in this time

std::optional<int64_t> clanIdOf(const Account& account) {
    return account.database().number("SELECT clan FROM clanMembers WHERE account = ?1", account.id());
}

// False if the player isn't a member.
bool removeMember(Call& call, int64_t account, int64_t clan) {
    constexpr int64_t aDay = 86400;
    Database& database = call.account.database();
    if (!database.run("DELETE FROM clanMembers WHERE account = ?1 AND clan = ?2", account, clan)) return false;
    database.run("DELETE FROM clanLeavers WHERE time < ?1", call.time - aDay);
    database.run("INSERT OR REPLACE INTO clanLeavers (account, clan, time) VALUES (?1, ?2, ?3)", account, clan, call.time);
    return true;
}

bool owns(const Account& account, int64_t clan) {
    return account.database().number("SELECT owner FROM clans WHERE id = ?1", clan) == account.id();
}

// The clan with its results since the day `since`.
Json describeClan(Database& database, int64_t clan, int64_t since) {
    auto rows = database.query(
        "SELECT name, tag, owner, home, (SELECT count(*) FROM clanMembers WHERE clan = id), total(frags), total(deaths), "
        "total(wins), total(losses) FROM clans LEFT JOIN clanDays ON clan = id AND day >= ?2 WHERE id = ?1 GROUP BY id",
        clan, since);
    if (!rows.next()) throw std::invalid_argument("there is no clan " + std::to_string(clan));
    return Json::object({{"id", clan},
                         {"name", rows.text(0)},
                         {"sname", rows.text(1)},
                         {"owner", rows.number(2)},
                         {"home", rows.text(3)},
                         {"players", rows.number(4)},
                         {"frags", rows.number(5)},
                         {"kills", rows.number(6)},
                         {"wins", rows.number(7)},
                         {"loses", rows.number(8)}});
}

std::string answerList(Call& call, const std::vector<int64_t>& ids, int64_t since) {
    std::vector<Json> items, orders;
    for (int64_t id : ids) items.push_back(describeClan(call.account.database(), id, since));
    auto rows = call.account.database().query("SELECT clan FROM clanOrders WHERE account = ?1", call.account.id());
    while (rows.next()) orders.push_back(Json::object({{"clan", rows.number(0)}}));
    Json answer = Json::object({{"items", items}, {"xref", orders}});
    if (const std::optional<Json> own = clanOf(call.account)) answer.set("info", *own);
    return answer.write();
}

Json people(Database::Rows rows, int64_t type) {
    std::vector<Json> list;
    while (rows.next())
        list.push_back(Json::object({{"player", rows.number(0)},
                                     {"name", rows.text(1)},
                                     {"uid", rows.text(2)},
                                     {"kills", rows.number(3)},
                                     {"dead", rows.number(4)},
                                     {"type", type}}));
    return list;
}

// Makes the member who joined first the owner of the clan. Banned players come after all others.
void chooseOwner(Database& database, int64_t clan) {
    database.run("UPDATE clans SET owner = (SELECT account FROM clanMembers JOIN accounts ON accounts.id = account "
                 "WHERE clan = ?1 ORDER BY banned, joined LIMIT 1) WHERE id = ?1",
                 clan);
}

// True for the address of a web page, and for an empty text.
bool isCleanLink(std::string_view link) {
    constexpr size_t longest = 120;
    if (link.empty()) return true;
    const bool isWeb = link.starts_with("http://") || link.starts_with("https://");
    constexpr std::string_view allowed =
        "abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789-._~:/?#@!$&()*+,;=%";
    return isWeb && link.size() <= longest && link.find_first_not_of(allowed) == link.npos;
}

// A tag stands in brackets before names. Six hexadecimal digits there would be read as a colour of the text.
bool isCleanTag(std::string_view tag) {
    const bool isColour = tag.size() == 6 && tag.find_first_not_of("0123456789abcdefABCDEF") == tag.npos;
    return isCleanName(tag) && characterCount(tag) <= 6 && tag.find(' ') == tag.npos && !isColour;
}

// Answers {"r": 1}, or {"r": 0} with a word for the reason. The game has a text for each word.
std::string answerOf(std::string_view refusal) {
    return refusal.empty() ? Json::object({{"r", 1}}).write()
                           : Json::object({{"r", 0}, {"why", std::string(refusal)}}).write();
}

// The reason why a clan can't have this name, tag or page; empty when it can. A clan may keep its own tag.
std::string_view refuses(Database& database, const std::string& name, const std::string& tag, const std::string& home,
                         int64_t itself = 0) {
    if (!isCleanName(name)) return "name";
    if (!isCleanTag(tag)) return "tag";
    if (!isCleanLink(home)) return "link";
    return database.number("SELECT id FROM clans WHERE plainTag = ?1 AND id != ?2", lookOf(tag), itself) ? "taken" : "";
}

}

std::optional<Json> clanOf(const Account& account) {
    const std::optional<int64_t> clan = clanIdOf(account);
    return clan ? std::optional(describeClan(account.database(), *clan, 0)) : std::nullopt;
}

void addToClan(const Account& account, int64_t frags, int64_t deaths, int64_t time) {
    const std::optional<int64_t> clan = clanIdOf(account);
    if (!clan || (frags == 0 && deaths == 0)) return;
    account.database().run("INSERT INTO clanDays (clan, day, frags, deaths) VALUES (?1, ?2, ?3, ?4) "
                           "ON CONFLICT DO UPDATE SET frags = frags + excluded.frags, deaths = deaths + excluded.deaths",
                           *clan, time / 86400, frags, deaths);
}

void passClanOn(const Account& owner) {
    if (const std::optional<int64_t> clan = clanIdOf(owner); clan && owns(owner, *clan))
        chooseOwner(owner.database(), *clan);
}

// The best clans of the last days; 0 days mean all time. Clans without battles in these days come last.
std::string listClans(Call& call, int64_t days) {
    const int64_t since = days > 0 ? call.time / 86400 - std::min<int64_t>(days, 365) + 1 : 0;
    std::vector<int64_t> best;
    Database& database = call.account.database();
    auto add = [&](Database::Rows clans) {
        while (best.size() < mostListed && clans.next()) {
            if (std::ranges::find(best, clans.number(0)) == best.end()) best.push_back(clans.number(0));
        }
    };
    if (since > 0)
        add(database.query(
            "SELECT clan FROM clanDays WHERE day >= ?1 GROUP BY clan ORDER BY sum(wins) DESC, sum(frags) DESC, clan "
            "LIMIT ?2",
            since, mostListed));
    add(database.query("SELECT id FROM clans ORDER BY allWins DESC, allFrags DESC, id LIMIT ?1", 2 * mostListed));
    return answerList(call, best, since);
}

std::string searchClans(Call& call, const std::string& words) {
    std::vector<int64_t> found;
    auto clans = call.account.database().query(
        "SELECT id FROM clans WHERE instr(plainName, ?1) OR plainTag = ?1 ORDER BY plainName LIMIT ?2", lookOf(words),
        mostListed);
    while (clans.next()) found.push_back(clans.number(0));
    return answerList(call, found, 0);
}

std::string foundClan(Call& call, const std::string& name, const std::string& tag, const std::string& home) {
    Database& database = call.account.database();
    const Json& rules = call.catalogue["clans"];
    if (clanIdOf(call.account)) return answerOf("member");
    if (call.account.get(Entry::level) < rules["levelToFound"].as<int64_t>()) return answerOf("levelToFound");
    if (const std::string_view refusal = refuses(database, name, tag, home); !refusal.empty()) return answerOf(refusal);
    if (!call.account.pay(rules["price"].as<int64_t>())) return answerOf("money");
    database.run("INSERT INTO clans (name, plainName, tag, plainTag, owner, home) VALUES (?1, ?2, ?3, ?4, ?5, ?6)", name,
                 lookOf(name), tag, lookOf(tag), call.account.id(), home);
    const int64_t clan = database.lastId();
    database.run("INSERT INTO clanMembers (account, clan, joined) VALUES (?1, ?2, ?3)", call.account.id(), clan, call.time);
    database.run("DELETE FROM clanOrders WHERE account = ?1", call.account.id());
    return Json::object({{"r", 1}, {"cid", clan}}).write();
}

std::string tellOwnClan(Call& call) {
    countAbandonedWars(call);
    Database& database = call.account.database();
    Json answer = Json::object({{"price", call.catalogue["clans"]["price"]}});
    if (const std::optional<int64_t> clan = clanIdOf(call.account)) {
        answer.set("info", describeClan(database, *clan, 0));
        answer.set("members", people(database.query("SELECT id, name, uid, frags, deaths FROM accounts JOIN clanMembers "
                                                    "ON account = id WHERE clan = ?1 ORDER BY joined",
                                                    *clan),
                                     1));
        answer.set("items", people(database.query("SELECT id, name, uid, frags, deaths FROM accounts JOIN clanOrders "
                                                  "ON account = id WHERE clan = ?1 LIMIT ?2",
                                                  *clan, mostListed),
                                   0));
    }
    return answer.write();
}

std::string decideOnMember(Call& call, int64_t other, int64_t decision) {
    Database& database = call.account.database();
    const std::optional<int64_t> clan = clanIdOf(call.account);
    if (!clan || !owns(call.account, *clan) || other == call.account.id()) return answerOf("owner");
    constexpr int64_t accept = 1;
    if (decision != accept) {
        database.run("DELETE FROM clanOrders WHERE account = ?1 AND clan = ?2", other, *clan);
        removeMember(call, other, *clan);
        return answerOf("");
    }
    // A player who has joined another clan has no open request.
    if (!database.number("SELECT account FROM clanOrders WHERE account = ?1 AND clan = ?2", other, *clan)) {
        const bool isIn = database.number("SELECT clan FROM clanMembers WHERE account = ?1", other) == clan;
        return answerOf(isIn ? "" : "order");
    }
    if (*database.number("SELECT count(*) FROM clanMembers WHERE clan = ?1", *clan) >= mostMembers) return answerOf("full");
    database.run("DELETE FROM clanOrders WHERE account = ?1", other);
    database.run("INSERT INTO clanMembers (account, clan, joined) VALUES (?1, ?2, ?3)", other, *clan, call.time);
    return answerOf("");
}

std::string changeClan(Call& call, const std::string& name, const std::string& tag, int64_t clan, const std::string& home) {
    Database& database = call.account.database();
    if (!owns(call.account, clan)) return answerOf("owner");
    if (const std::string_view refusal = refuses(database, name, tag, home, clan); !refusal.empty())
        return answerOf(refusal);
    database.run("UPDATE clans SET name = ?2, plainName = ?3, tag = ?4, plainTag = ?5, home = ?6 WHERE id = ?1", clan, name,
                 lookOf(name), tag, lookOf(tag), home);
    return answerOf("");
}

std::string applyToClan(Call& call, int64_t clan) {
    Database& database = call.account.database();
    const Json& rules = call.catalogue["clans"];
    const int64_t self = call.account.id();
    if (clanIdOf(call.account)) return answerOf("member");
    if (call.account.get(Entry::level) <= rules["levelToJoin"].as<int64_t>()) return answerOf("levelToJoin");
    if (!database.number("SELECT id FROM clans WHERE id = ?1", clan)) return answerOf("gone");
    if (database.number("SELECT clan FROM clanOrders WHERE account = ?1 AND clan = ?2", self, clan)) return answerOf("");
    if (*database.number("SELECT count(*) FROM clanOrders WHERE account = ?1", self) >= rules["mostOrders"].as<int64_t>())
        return answerOf("orders");
    database.run("INSERT INTO clanOrders (account, clan) VALUES (?1, ?2)", self, clan);
    return answerOf("");
}

// When the owner leaves, the clan passes to the next member. A clan without members is deleted.
std::string leaveClan(Call& call, int64_t clan) {
    Database& database = call.account.database();
    const bool isOwner = owns(call.account, clan);
    if (!removeMember(call, call.account.id(), clan)) return answerOf("gone");
    if (!isOwner) return answerOf("");
    if (database.number("SELECT account FROM clanMembers WHERE clan = ?1", clan))
        chooseOwner(database, clan);
    else
        database.run("DELETE FROM clans WHERE id = ?1", clan);
    return answerOf("");
}

std::string deleteClan(Call& call, int64_t clan) {
    if (!owns(call.account, clan)) return answerOf("owner");
    call.account.database().run("DELETE FROM clans WHERE id = ?1", clan);
    return answerOf("");
}

namespace {

constexpr int64_t warTime = 600;    // seconds

struct War {
    std::string room;
    int64_t seconds = 0;        // time that members of both clans have spent there
    bool isWhole = false;       // it has lasted its whole time since both sides were complete
    bool hasWitness = false;    // another member of the player's clan has stayed as long as he
};

// The time since the moment at which both sides were complete, so that the war began; 0 when there was none.
int64_t secondsSinceBegin(const std::vector<Meeting::Stay>& own, const std::vector<Meeting::Stay>& theirs) {
    constexpr int64_t aSide = protocol::clanWarPlayers / 2;
    auto areComplete = [](const std::vector<Meeting::Stay>& side, int64_t ago) {
        return std::ranges::count_if(side, [&](const Meeting::Stay& stay) {
                   return stay.gone <= ago && ago <= stay.gone + stay.seconds;
               }) >= aSide;
    };
    int64_t longest = 0;
    for (const auto* side : {&own, &theirs}) {
        for (const Meeting::Stay& stay : *side) {
            const int64_t ago = stay.gone + stay.seconds;
            if (ago > longest && areComplete(own, ago) && areComplete(theirs, ago)) longest = ago;
        }
    }
    return longest;
}

// The one of the two clans for which a player has fought. He may have left it during the war, which saves nobody from a defeat.
std::optional<int64_t> sideOf(Call& call, const Meeting::Stay& stay, int64_t first, int64_t second) {
    Database& database = call.account.database();
    const std::optional<int64_t> clan = clanIdOf(Account(database, stay.account));
    if (clan == first || clan == second) return clan;
    return database.number("SELECT clan FROM clanLeavers WHERE account = ?1 AND clan IN (?2, ?3) AND time >= ?4",
                           stay.account, first, second, call.time - stay.gone - stay.seconds);
}

// The latest clan war that this player has fought against the other clan.
std::optional<War> warAgainst(Call& call, int64_t other) {
    constexpr char clanWar = '9';     // the game type
    constexpr int64_t moment = 30;    // seconds
    if (!call.meetings) return std::nullopt;
    const int64_t clan = clanIdOf(call.account).value_or(0);
    for (const Meeting& meeting : call.meetings(call.account.id())) {
        if (!meeting.room.starts_with(clanWar)) continue;
        std::vector<Meeting::Stay> own, theirs;
        for (const Meeting::Stay& stay : meeting.stays) {
            const std::optional<int64_t> his = sideOf(call, stay, clan, other);
            if (his == clan) own.push_back(stay);
            if (his == other) theirs.push_back(stay);
        }
        if (own.empty() || theirs.empty()) continue;
        const auto longest = [](const auto& side) { return std::ranges::max(side, {}, &Meeting::Stay::seconds).seconds; };
        const int64_t left = std::ranges::find(own, call.account.id(), &Meeting::Stay::account)->gone;
        return War{meeting.room, std::min(longest(own), longest(theirs)), secondsSinceBegin(own, theirs) >= warTime,
                   std::ranges::any_of(own, [&](const Meeting::Stay& stay) {
                       return stay.account != call.account.id() && stay.gone < left + moment;
                   })};
    }
    return std::nullopt;
}

void countWar(Database& database, int64_t first, int64_t second, int64_t firstScore, int64_t secondScore, int64_t time) {
    if (firstScore == secondScore) return;
    const int64_t winner = firstScore > secondScore ? first : second;
    for (int64_t clan : {first, second})
        database.run("INSERT INTO clanDays (clan, day, wins, losses) VALUES (?1, ?2, ?3, ?4) "
                     "ON CONFLICT DO UPDATE SET wins = wins + excluded.wins, losses = losses + excluded.losses",
                     clan, time / 86400, clan == winner ? 1 : 0, clan == winner ? 0 : 1);
}

}

void countAbandonedWars(Call& call) {
    constexpr int64_t patience = 120;    // seconds; a report may have to wait for the server
    Database& database = call.account.database();
    std::vector<int64_t> counted;
    auto wars =
        database.query("SELECT id, first, second, firstScore, secondScore, time FROM clanWars AS war "
                       "WHERE isSure AND toldBy != 0 AND time <= ?1 AND NOT EXISTS (SELECT 1 FROM clanWars AS other "
                       "WHERE other.room = war.room AND other.id != war.id AND other.first IN (war.first, war.second) "
                       "AND other.second IN (war.first, war.second) AND (other.toldBy != war.toldBy OR other.isSure))",
                       call.time - patience);
    while (wars.next()) {
        counted.push_back(wars.number(0));
        countWar(database, wars.number(1), wars.number(2), wars.number(3), wars.number(4), wars.number(5));
    }
    for (int64_t war : counted) database.run("UPDATE clanWars SET toldBy = 0 WHERE id = ?1", war);
}

// Counts the war when a member of each clan has reported the same result, and the relay has seen this war. Two members of one
// clan are enough if the other clan has left.
std::string endClanWar(Call& call, int64_t first, int64_t second, int64_t firstScore, int64_t secondScore) {
    Database& database = call.account.database();
    const int64_t own = clanIdOf(call.account).value_or(0), other = own == first ? second : first;
    const int64_t winner = firstScore > secondScore ? first : secondScore > firstScore ? second : 0;
    const std::string answer = Json::object({{"clanid", winner}}).write();
    if (first == second || (own != first && own != second)) return answer;
    countAbandonedWars(call);
    database.run("DELETE FROM clanWars WHERE time < ?1", call.time - warLength);
    const std::optional<War> war = warAgainst(call, other);
    constexpr int64_t shortest = 5;    // seconds; nobody scores more than one kill a second
    if (!war || war->seconds < std::max({shortest, firstScore, secondScore})) return answer;
    // Members of other clans can enter the room, too. Their war doesn't take the place of this one.
    if (database.number(
            "SELECT time FROM clanWars WHERE room = ?1 AND first IN (?2, ?3) AND second IN (?2, ?3) AND toldBy = 0",
            war->room, first, second))
        return answer;
    const std::optional<int64_t> known = database.number("SELECT id FROM clanWars WHERE room = ?1 AND first = ?2 AND "
                                                         "second = ?3 AND firstScore = ?4 AND secondScore = ?5",
                                                         war->room, first, second, firstScore, secondScore);
    if (known && database.number("SELECT toldBy FROM clanWars WHERE id = ?1", *known) == own) {
        if (war->isWhole)
            database.run("UPDATE clanWars SET isSure = 1 WHERE id = ?1 AND account != ?2", *known, call.account.id());
        return answer;
    }
    constexpr int64_t aWar = warTime / 2, saved = 5;    // seconds; wars that can wait to be reported
    if (!PlayTime(call.account, "clan war", saved * aWar, saved * aWar, call.time).take(aWar)) return answer;
    if (known) {
        database.run("UPDATE clanWars SET toldBy = 0, time = ?2 WHERE id = ?1", *known, call.time);
        countWar(database, first, second, firstScore, secondScore, call.time);
    } else {
        database.run("INSERT INTO clanWars (room, first, second, firstScore, secondScore, toldBy, account, isSure, time) "
                     "VALUES (?1, ?2, ?3, ?4, ?5, ?6, ?7, ?8, ?9)",
                     war->room, first, second, firstScore, secondScore, own, call.account.id(),
                     war->isWhole && !war->hasWitness ? 1 : 0, call.time);
    }
    return answer;
}

std::string confirmClanWar(Call& call, int64_t first, int64_t second, int64_t firstScore, int64_t secondScore, int64_t) {
    return endClanWar(call, first, second, firstScore, secondScore);
}

}
