#include "engine/base/WallClock.h"
#include "services/gameserver/GameServer.h"

namespace tess {

std::vector<std::pair<std::string, std::string>> GameServer::playersOf(const std::string& network) {
    std::lock_guard turn(mutex_);
    std::vector<std::pair<std::string, std::string>> players;
    auto rows = database_.query(
        "SELECT uid, name FROM accounts WHERE iif(instr(uid, '@'), substr(uid, 1, instr(uid, '@') - 1), 'vk') = ?1 "
        "ORDER BY id LIMIT 300",
        network);
    while (rows.next()) players.emplace_back(rows.text(0), rows.text(1));
    return players;
}

bool GameServer::sell(const std::string& uid, const std::string& order, const std::string& what) {
    std::lock_guard turn(mutex_);
    const int64_t time = static_cast<int64_t>(utcSeconds()) + passed_;
    const std::string product = productOf(catalogue_, what, time);
    Database::Transaction transaction(database_);
    const auto id = database_.number("SELECT id FROM accounts WHERE uid = ?1", uid);
    if (!id || product.empty()) return false;
    Account account(database_, *id);
    bookOrder(account, catalogue_, {order, product}, time);
    account.finishPayment(order);    // the network itself shows the payment to the player
    transaction.commit();
    return true;
}

}
