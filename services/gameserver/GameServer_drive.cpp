#include "services/gameserver/GameServer.h"

namespace tess {

namespace {

struct Field {
    std::string_view name;
    Sql write;
};
constexpr Field fields[] = {
    {"money", "UPDATE accounts SET money = ?2 WHERE id = ?1"},
    {"level", "UPDATE accounts SET level = ?2 WHERE id = ?1"},
    {"frags", "UPDATE accounts SET frags = ?2 WHERE id = ?1"},
    {"deaths", "UPDATE accounts SET deaths = ?2 WHERE id = ?1"},
    {"glory", "UPDATE accounts SET glory = ?2 WHERE id = ?1"},
    {"character", "UPDATE accounts SET character = ?2 WHERE id = ?1"},
    {"banned", "UPDATE accounts SET banned = ?2 WHERE id = ?1"},
};

}

Account GameServer::find(const std::string& account) {
    auto id = database_.number("SELECT id FROM accounts WHERE id = ?1 OR uid = ?1", account);
    if (!id) throw std::invalid_argument("no account " + account);
    return Account(database_, *id);
}

void GameServer::set(const std::string& owner, const std::string& field, const std::string& value) {
    std::lock_guard turn(mutex_);
    Account account = find(owner);
    if (field == "name") {
        if (!account.rename(value)) throw std::invalid_argument("another player has the name " + value);
        return;
    }
    auto number = wholeNumber(value);
    if (!number) throw std::invalid_argument("no number: " + value);
    for (const Field& known : fields) {
        if (known.name != field) continue;
        database_.run(known.write, account.id(), *number);
        return;
    }
    bool isItem = field.starts_with(static_cast<char>(Goods::items));
    auto item = isItem ? wholeNumber(std::string_view(field).substr(1)) : std::nullopt;
    if (!item) throw std::invalid_argument("no field " + field);
    account.set(Goods::items, *item, *number);
}

void GameServer::ban(const std::string& account) { set(account, "banned", "1"); }

void GameServer::setLeastBuild(int64_t build) {
    std::lock_guard turn(mutex_);
    leastBuild_ = build;
}

void GameServer::loseAnswers(int64_t count) {
    std::lock_guard turn(mutex_);
    answersToLose_ = count;
}

}
