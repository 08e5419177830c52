#include "services/gameserver/Account.h"

#include "engine/base/digest.h"
#include "services/gameserver/names.h"
#include "services/gameserver/parameters.h"
#include "services/gameserver/prices.h"

namespace tess {

namespace {

constexpr int mostTokens = 8;    // of one player: a login whose answer was lost leaves one behind

std::string letter(Goods kind) { return std::string(1, static_cast<char>(kind)); }

}

int64_t countOf(Goods kind) {
    switch (kind) {
    case Goods::items:
        return static_cast<int64_t>(itemPrices.size());
    }
    return 0;
}

// A token names its account, so that the secret part is only ever compared, never looked up.
std::string Account::newToken() {
    std::string token = std::to_string(id_) + "." + toHex(randomBytes(32));
    database_.run("INSERT INTO sessions (account, token) VALUES (?1, ?2)", id_, sha256(token));
    database_.run("DELETE FROM sessions WHERE account = ?1 AND rowid NOT IN "
                  "(SELECT rowid FROM sessions WHERE account = ?1 ORDER BY rowid DESC LIMIT ?2)",
                  id_, mostTokens);
    return token;
}

std::optional<Account> Account::ofToken(Database& database, std::string_view token) {
    std::optional<int64_t> id = wholeNumber(token.substr(0, token.find('.')));
    if (!id) return std::nullopt;
    std::string digest = sha256(token);
    bool known = false;
    auto rows = database.query("SELECT token FROM sessions WHERE account = ?1", *id);
    while (rows.next()) known |= sameSecret(rows.text(0), digest);
    return known ? std::optional(Account(database, *id)) : std::nullopt;
}

bool Account::isBanned() const { return *database_.number("SELECT banned FROM accounts WHERE id = ?1", id_); }

int64_t Account::money() const { return *database_.number("SELECT money FROM accounts WHERE id = ?1", id_); }

void Account::earn(int64_t money) {
    database_.run("UPDATE accounts SET money = min(money + ?2, 2147483647) WHERE id = ?1", id_, money);
}

bool Account::pay(int64_t price) {
    return database_.run("UPDATE accounts SET money = money - ?2 WHERE id = ?1 AND money >= ?2", id_, price) > 0;
}

void Account::add(Goods kind, int64_t number, int64_t count) {
    database_.run("INSERT INTO owned (account, kind, number, value) VALUES (?1, ?2, ?3, ?4) "
                  "ON CONFLICT DO UPDATE SET value = min(value + excluded.value, 2147483647)",
                  id_, letter(kind), number, count);
}

void Account::set(Goods kind, int64_t number, int64_t count) {
    database_.run("INSERT OR REPLACE INTO owned (account, kind, number, value) VALUES (?1, ?2, ?3, ?4)", id_, letter(kind),
                  number, count);
}

std::string Account::list(Goods kind) const {
    std::vector<int64_t> counts(static_cast<size_t>(countOf(kind)));
    auto rows = database_.query("SELECT number, value FROM owned WHERE account = ?1 AND kind = ?2", id_, letter(kind));
    while (rows.next()) {
        auto number = static_cast<size_t>(rows.number(0));
        if (number < counts.size()) counts[number] = rows.number(1);
    }
    std::string list;
    for (int64_t count : counts) list += (list.empty() ? "" : ";") + std::to_string(count);
    return list;
}

bool Account::claim(std::string_view what, int64_t amount, int64_t mostADay, int64_t time) {
    if (amount < 1 || amount > mostADay) return false;
    return database_.run("INSERT INTO claims (account, what, day, amount) VALUES (?1, ?2, ?3, ?4) "
                         "ON CONFLICT DO UPDATE SET day = excluded.day, "
                         "amount = excluded.amount + iif(day = excluded.day, amount, 0) "
                         "WHERE excluded.amount + iif(day = excluded.day, amount, 0) <= ?5",
                         id_, what, time / 86400, amount, mostADay) > 0;
}

bool Account::rename(std::string_view name) {
    return database_.run("UPDATE OR IGNORE accounts SET name = ?2, plainName = ?3 WHERE id = ?1", id_, name,
                         withoutCase(name)) > 0;
}

void Account::noteSeen(int64_t time) { database_.run("UPDATE accounts SET seen = ?2 WHERE id = ?1", id_, time); }

}
