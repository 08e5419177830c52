#include "services/gameserver/GameServer.h"

namespace tess {

Account GameServer::find(const std::string& account) {
    auto id = database_.number("SELECT id FROM accounts WHERE id = ?1 OR uid = ?1 ORDER BY id = ?1 DESC", account);
    if (!id) throw std::invalid_argument("there is no account " + account);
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
    if (!number) throw std::invalid_argument("this is no number: " + value);
    if (auto entry = entryOfName(field)) return account.set(*entry, *number);
    if (field == "pack") return givePack(account, catalogue_, *number);
    auto thing = wholeNumber(std::string_view(field).substr(std::min<size_t>(field.size(), 1)));
    if (!thing || !catalogue_.knows(field[0])) throw std::invalid_argument("there is no field " + field);
    account.set(static_cast<Goods>(field[0]), *thing, *number);
}

void GameServer::ban(const std::string& owner) {
    std::lock_guard turn(mutex_);
    Account account = find(owner);
    banAccount(account);
    if (onDismissal) onDismissal({account.id(), false});
}

void GameServer::setLeastBuild(int64_t build) {
    std::lock_guard turn(mutex_);
    leastBuild_ = build;
}

void GameServer::setTrialPayments(std::optional<int64_t> delay) {
    std::lock_guard turn(mutex_);
    if (!trialPayments_) throw std::invalid_argument("there is no trial shop");
    trialPayments_->refuses = !delay;
    trialPayments_->delay = delay.value_or(0);
}

void GameServer::passTime(int64_t seconds) {
    std::lock_guard turn(mutex_);
    passed_ += seconds;
}

void GameServer::loseAnswers(int64_t count) {
    std::lock_guard turn(mutex_);
    answersToLose_ = count;
}

}
