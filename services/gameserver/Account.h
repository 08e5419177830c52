#pragma once

#include "services/gameserver/Catalogue.h"
#include "services/gameserver/Database.h"

#include <vector>

namespace tess {

inline constexpr int64_t forEver = 1;    // in place of the end of a rent

// Single numbers of an account. Times are Unix seconds.
enum class Entry {
    money,
    level,
    experience,
    frags,
    deaths,
    glory,
    gloryOpened,
    character,
    vipEnd,
    payments,
    banned,
    registered,
    bonusDay,    // of the last login bonus, in days since 1970
    bonuses,     // login bonuses taken, of a row of five
    seen,
    moderType,         // above 0: may kick and ban
    socialMissions,    // a bit for each one done
    socialReward,      // 1 once the reward has been given
    viralState,        // a bit for each partner's task done
    bonusOpen          // 1 to 5: the day of a login bonus that he hasn't taken; 0 for none
};
std::optional<Entry> entryOfName(std::string_view name);

// A player's account. It must be changed within a transaction.
class Account {
public:
    Account(Database& database, int64_t id) : database_(database), id_(id) {}
    // The account that a login has given this token; none for an invalid token.
    static std::optional<Account> ofToken(Database& database, std::string_view token);

    int64_t id() const { return id_; }
    Database& database() const { return database_; }
    bool isCalled(std::string_view uid) const;    // true for the account's id on its platform
    bool isBanned() const { return get(Entry::banned); }
    bool isFriendOf(int64_t other) const;    // true for all players of networks, whose friends only the network knows
    std::string newToken();

    int64_t money() const { return get(Entry::money); }
    void earn(int64_t money);
    bool pay(int64_t price);    // false when the balance is below it

    // The goods of the account.
    int64_t get(Goods kind, int64_t number) const;
    void set(Goods kind, int64_t number, int64_t value);
    void add(Goods kind, int64_t number, int64_t count) { set(kind, number, get(kind, number) + count); }
    // Takes one away. False when there is none.
    bool use(Goods kind, int64_t number);
    // Prolongs a rent by so many seconds, or begins it now.
    void extend(Goods kind, int64_t number, int64_t seconds, int64_t time);
    std::vector<int64_t> all(Goods kind, size_t count) const;

    int64_t get(Entry entry) const;
    void set(Entry entry, int64_t value);
    std::string quickSlots() const;
    void setQuickSlots(std::string_view code);

    // Limits rewards that the server can't check, such as those for videos. False when the sum of the day would pass `mostADay`.
    bool claim(std::string_view what, int64_t amount, int64_t mostADay, int64_t time);

    // False when this order was booked before.
    bool bookPayment(std::string_view order, std::string_view product);
    std::vector<std::pair<std::string, std::string>> unseenPayments() const;    // order and product
    void finishPayment(std::string_view order);

    bool rename(std::string_view name);    // false when another player has the name

private:
    Database& database_;
    int64_t id_;
};

std::string joined(const std::vector<int64_t>& numbers);    // "2;3;0"

}
