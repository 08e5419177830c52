#include "engine/base/Json.h"
#include "services/gameserver/GameServer.h"
#include "services/gameserver/prices.h"

namespace tess {

namespace {

constexpr int64_t keepAnswersFor = 7 * 86400;    // a game on a sleeping machine may still ask again

bool isHex(std::string_view text, size_t digits) {
    return text.size() == digits && text.find_first_not_of("0123456789abcdef") == text.npos;
}

// Guests are the only players who can prove themselves here.
bool isGuest(std::string_view uid) { return uid.starts_with("mob@") && isHex(uid.substr(4), 32); }

Account create(Database& database, const std::string& uid, const std::string& secret, int64_t time) {
    database.run("INSERT INTO accounts (uid, secret, registered, seen) VALUES (?1, ?2, ?3, ?3)", uid, sha256(secret), time);
    Account account(database, database.lastId());
    std::string name = "Player " + std::to_string(account.id());
    while (!account.rename(name)) name = "Player " + std::to_string(account.id()) + "-" + toHex(randomBytes(2));
    for (auto [item, count] : {std::pair(0, 2), {1, 3}, {9, 3}, {17, 1}}) account.add(Goods::items, item, count);
    return account;
}

Json record(Database& database, const Account& account) {
    std::vector<Json> record(protocol::record::size, "");
    auto rows = database.query("SELECT name, money, frags, level, character, glory, registered, deaths FROM accounts "
                               "WHERE id = ?1",
                               account.id());
    rows.next();
    using namespace protocol::record;
    record[name] = rows.text(0);
    record[items] = account.list(Goods::items);
    int column = 0;
    for (size_t place : {money, frags, level, character, glory, registered, deaths}) record[place] = rows.number(++column);
    for (size_t place : {payments, vipEnd, moderator, contest, gloryOpened}) record[place] = 0;
    record[variant] = 1;
    return record;
}

}

std::string GameServer::login(const Request& request, const Parameters& sent, int64_t time) {
    const std::string &uid = sent.text("uid"), &secret = sent.text("secret");
    if (sent.number("b") < leastBuild_) return std::string(protocol::outdated);
    if (!isGuest(uid) || !isHex(secret, 32)) throw BadRequest("an identity that nobody can check");

    std::optional<Account> account;
    if (auto id = database_.number("SELECT id FROM accounts WHERE uid = ?1", uid)) {
        account.emplace(database_, *id);
        if (!sameSecret(*database_.text("SELECT secret FROM accounts WHERE id = ?1", *id), sha256(secret)))
            throw BadRequest("a wrong secret");
        if (account->isBanned()) return std::string(protocol::banned);
    }
    const bool isNew = !account;
    if (isNew) account.emplace(create(database_, uid, secret, time));
    database_.run("DELETE FROM answers WHERE time < ?1", time - keepAnswersFor);

    // A login that comes again gets a token of its own, since no token is stored, but what happens once stays the same.
    std::string firstVisit = once(*account, request, sent, time, [&] { return isNew ? "1" : "0"; });
    Json reply = Json::object({{"token", account->newToken()},
                               {"r", record(database_, *account)},
                               {"id", account->id()},
                               {"t", time},
                               {"d", 0},
                               {"price", priceList()},
                               {"f", firstVisit}});
    return protocol::loginReply(reply.write(), signingKey_);
}

}
