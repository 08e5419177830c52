#include "services/gameserver/Account.h"

#include "engine/base/digest.h"
#include "engine/base/utf8.h"
#include "services/gameserver/names.h"
#include "services/gameserver/parameters.h"

namespace tess {

namespace {

constexpr int mostTokens = 32;    // for each account; each start of the game leaves one

std::string letter(Goods kind) { return std::string(1, static_cast<char>(kind)); }

struct Column {
    std::string_view name;
    Sql read, write;
};

// The columns, in the order of Entry.
#define COLUMN(name)                                                                                                        \
    {#name, "SELECT " #name " FROM accounts WHERE id = ?1", "UPDATE accounts SET " #name " = ?2 WHERE id = ?1"}
constexpr Column columns[] = {COLUMN(money),          COLUMN(level),        COLUMN(experience),  COLUMN(frags),
                              COLUMN(deaths),         COLUMN(glory),        COLUMN(gloryOpened), COLUMN(character),
                              COLUMN(vipEnd),         COLUMN(payments),     COLUMN(banned),      COLUMN(registered),
                              COLUMN(bonusDay),       COLUMN(bonuses),      COLUMN(seen),        COLUMN(moderType),
                              COLUMN(socialMissions), COLUMN(socialReward), COLUMN(viralState),  COLUMN(bonusOpen)};
#undef COLUMN
static_assert(std::size(columns) == static_cast<size_t>(Entry::bonusOpen) + 1);

const Column& columnOf(Entry entry) { return columns[static_cast<size_t>(entry)]; }

}

std::optional<Entry> entryOfName(std::string_view name) {
    for (const Column& column : columns) {
        if (column.name == name) return static_cast<Entry>(&column - columns);
    }
    return std::nullopt;
}

int64_t Account::get(Entry entry) const { return *database_.number(columnOf(entry).read, id_); }
void Account::set(Entry entry, int64_t value) { database_.run(columnOf(entry).write, id_, value); }

std::string Account::quickSlots() const { return *database_.text("SELECT quickSlots FROM accounts WHERE id = ?1", id_); }
void Account::setQuickSlots(std::string_view code) {
    database_.run("UPDATE accounts SET quickSlots = ?2 WHERE id = ?1", id_, code);
}

// The token contains the account's id, so the database is never searched for the secret part.
std::string Account::newToken() {
    std::string token = std::to_string(id_) + "." + toHex(randomBytes(32));
    database_.run("INSERT INTO sessions (account, token) VALUES (?1, ?2)", id_, sha256(token));
    database_.run("DELETE FROM sessions WHERE account = ?1 AND rowid NOT IN "
                  "(SELECT rowid FROM sessions WHERE account = ?1 ORDER BY rowid DESC LIMIT ?2)",
                  id_, mostTokens);
    return token;
}

void Account::keepToken(std::string_view token) {
    database_.run("UPDATE sessions SET rowid = (SELECT max(rowid) + 1 FROM sessions) WHERE account = ?1 AND token = ?2", id_,
                  sha256(token));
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

bool Account::isCalled(std::string_view uid) const {
    return database_.number("SELECT id FROM accounts WHERE uid = ?1", uid) == id_;
}

void Account::earn(int64_t money) {
    database_.run("UPDATE accounts SET money = min(money + ?2, 2147483647) WHERE id = ?1", id_, money);
}

bool Account::pay(int64_t price) {
    return database_.run("UPDATE accounts SET money = money - ?2 WHERE id = ?1 AND money >= ?2", id_, price) > 0;
}

int64_t Account::get(Goods kind, int64_t number) const {
    return database_
        .number("SELECT value FROM owned WHERE account = ?1 AND kind = ?2 AND number = ?3", id_, letter(kind), number)
        .value_or(0);
}

void Account::set(Goods kind, int64_t number, int64_t value) {
    constexpr int64_t most = INT32_MAX;
    database_.run("INSERT OR REPLACE INTO owned (account, kind, number, value) VALUES (?1, ?2, ?3, ?4)", id_, letter(kind),
                  number, std::min(value, most));
}

bool Account::use(Goods kind, int64_t number) {
    return database_.run("UPDATE owned SET value = value - 1 WHERE account = ?1 AND kind = ?2 AND number = ?3 AND value > 0",
                         id_, letter(kind), number) > 0;
}

void Account::extend(Goods kind, int64_t number, int64_t seconds, int64_t time) {
    const int64_t until = get(kind, number);
    if (until != forEver) set(kind, number, std::max(until, time) + seconds);
}

std::vector<int64_t> Account::all(Goods kind, size_t count) const {
    std::vector<int64_t> values(count);
    auto rows = database_.query("SELECT number, value FROM owned WHERE account = ?1 AND kind = ?2", id_, letter(kind));
    while (rows.next()) {
        auto number = static_cast<size_t>(rows.number(0));
        if (number < count) values[number] = rows.number(1);
    }
    return values;
}

std::string joined(const std::vector<int64_t>& numbers) {
    std::string text;
    for (int64_t number : numbers) text += (text.empty() ? "" : ";") + std::to_string(number);
    return text;
}

bool Account::claim(std::string_view what, int64_t amount, int64_t mostADay, int64_t time) {
    if (amount < 1 || amount > mostADay) return false;
    return database_.run("INSERT INTO claims (account, what, day, amount) VALUES (?1, ?2, ?3, ?4) "
                         "ON CONFLICT DO UPDATE SET day = excluded.day, "
                         "amount = excluded.amount + iif(day = excluded.day, amount, 0) "
                         "WHERE excluded.amount + iif(day = excluded.day, amount, 0) <= ?5",
                         id_, what, time / 86400, amount, mostADay) > 0;
}

bool Account::bookPayment(std::string_view order, std::string_view product) {
    return database_.run("INSERT OR IGNORE INTO payments (receipt, account, product) VALUES (?1, ?2, ?3)", order, id_,
                         product) > 0;
}

std::vector<std::pair<std::string, std::string>> Account::unseenPayments() const {
    std::vector<std::pair<std::string, std::string>> payments;
    auto rows = database_.query("SELECT receipt, product FROM payments WHERE account = ?1 AND seen = 0", id_);
    while (rows.next()) payments.emplace_back(rows.text(0), rows.text(1));
    return payments;
}

void Account::finishPayment(std::string_view order) {
    database_.run("UPDATE payments SET seen = 1 WHERE account = ?1 AND receipt = ?2", id_, order);
}

bool Account::rename(std::string_view name) {
    return database_.run("UPDATE OR IGNORE accounts SET name = ?2, plainName = ?3, named = 1 WHERE id = ?1", id_, name,
                         lookOf(name)) > 0;
}

std::string Account::shownName() const {
    auto rows = database_.query("SELECT accounts.name, tag FROM accounts LEFT JOIN clanMembers ON account = accounts.id "
                                "LEFT JOIN clans ON clans.id = clan WHERE accounts.id = ?1",
                                id_);
    if (!rows.next()) return "";
    const std::string name = rows.text(0), tag = rows.text(1);
    return tag.empty() ? name : "[" + upperCase(tag) + "]" + name;
}

bool Account::isFriendOf(int64_t other) const {
    return database_
        .number("SELECT 1 FROM friendships WHERE accepted AND ((asker = ?1 AND asked = ?2) OR (asker = ?2 AND asked = ?1)) "
                "UNION ALL SELECT 1 FROM accounts WHERE id = ?2 AND uid NOT LIKE 'mob@%' LIMIT 1",
                id_, other)
        .has_value();
}

}
