#pragma once

#include "services/gameserver/Catalogue.h"
#include "services/gameserver/Database.h"

#include <vector>

namespace tess {

inline constexpr int64_t forEver = 1;    // as the end of what is owned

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
    bonuses,     // how many of five he has had
    seen,
    moderType,         // above 0: may kick and ban
    socialMissions,    // what he has done on his network for the game: a bit for each
    socialReward,      // he has it
    viralState,        // the same for the game's partners
    bonusOpen          // 1 to 5: the day of a login bonus that he hasn't taken; 0 for none
};
std::optional<Entry> entryOfName(std::string_view name);

// A player's account. Changes belong into a transaction.
class Account {
public:
    Account(Database& database, int64_t id) : database_(database), id_(id) {}
    // By the token that a login gave him; none when it is not valid.
    static std::optional<Account> ofToken(Database& database, std::string_view token);

    int64_t id() const { return id_; }
    Database& database() const { return database_; }
    bool isCalled(std::string_view uid) const;    // on the platform that knows him
    bool isBanned() const { return get(Entry::banned); }
    bool isFriendOf(int64_t other) const;    // networks alone know who is one there
    std::string newToken();

    int64_t money() const { return get(Entry::money); }
    void earn(int64_t money);
    bool pay(int64_t price);    // false when the balance is below it

    // What he has of each kind.
    int64_t get(Goods kind, int64_t number) const;
    void set(Goods kind, int64_t number, int64_t value);
    void add(Goods kind, int64_t number, int64_t count) { set(kind, number, get(kind, number) + count); }
    // Takes one away; false when there is none.
    bool use(Goods kind, int64_t number);
    // For so many seconds more, or from now on.
    void extend(Goods kind, int64_t number, int64_t seconds, int64_t time);
    std::vector<int64_t> all(Goods kind, size_t count) const;

    int64_t get(Entry entry) const;
    void set(Entry entry, int64_t value);
    std::string quickSlots() const;
    void setQuickSlots(std::string_view code);

    // For what only the game can know, such as a watched video: false when it would be more than `mostADay`.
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
