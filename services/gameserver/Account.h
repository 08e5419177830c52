#pragma once

#include "services/gameserver/Catalogue.h"
#include "services/gameserver/Database.h"

#include <vector>

namespace tess {

inline constexpr int64_t forEver = 1;    // marks a rent that never ends

// Single values of an account. Times are Unix seconds.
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
    bonusDay,    // day of the last login bonus, counted from 1970
    bonuses,     // login bonuses taken, of a series of five
    seen,
    moderType,         // above 0: the player may kick and ban others
    socialMissions,    // one bit for each finished mission
    socialReward,      // 1 once the reward has been given
    viralState,        // one bit for each finished task of a partner
    bonusOpen          // 1 to 5: the day of a login bonus that wasn't taken yet; 0: none
};
std::optional<Entry> entryOfName(std::string_view name);

// A player's account. It must be changed within a transaction.
class Account {
public:
    Account(Database& database, int64_t id) : database_(database), id_(id) {}
    // Finds the account to which a login has given this token. Empty for an invalid token.
    static std::optional<Account> ofToken(Database& database, std::string_view token);

    int64_t id() const { return id_; }
    Database& database() const { return database_; }
    bool isCalled(std::string_view uid) const;    // true for the account's id on its platform
    bool isBanned() const { return get(Entry::banned); }
    bool isFriendOf(int64_t other) const;    // true for all players of networks, since only the network knows their friends
    std::string newToken();
    void keepToken(std::string_view token);    // of a game that is still open; new ones replace the others first

    int64_t money() const { return get(Entry::money); }
    void earn(int64_t money);
    bool pay(int64_t price);    // false when the balance is too low

    // The goods of the account.
    int64_t get(Goods kind, int64_t number) const;
    void set(Goods kind, int64_t number, int64_t value);
    void add(Goods kind, int64_t number, int64_t count) { set(kind, number, get(kind, number) + count); }
    // Takes away one piece of a thing. False when the account has none.
    bool use(Goods kind, int64_t number);
    // Extends a rent by `seconds`, or begins one now.
    void extend(Goods kind, int64_t number, int64_t seconds, int64_t time);
    std::vector<int64_t> all(Goods kind, size_t count) const;

    int64_t get(Entry entry) const;
    void set(Entry entry, int64_t value);
    std::string quickSlots() const;
    void setQuickSlots(std::string_view code);

    // Limits rewards that the server can't check, such as those for videos. False when the day's sum would pass `mostADay`.
    bool claim(std::string_view what, int64_t amount, int64_t mostADay, int64_t time);

    // False when this order is already booked.
    bool bookPayment(std::string_view order, std::string_view product);
    std::vector<std::pair<std::string, std::string>> unseenPayments() const;    // order and product
    void finishPayment(std::string_view order);

    bool rename(std::string_view name);    // false when another player has this name
    std::string shownName() const;         // with the tag of the player's clan

private:
    Database& database_;
    int64_t id_;
};

std::string joined(const std::vector<int64_t>& numbers);    // "2;3;0"

}
