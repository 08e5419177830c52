#pragma once

#include "services/gameserver/Database.h"

namespace tess {

// What a player owns in numbers. The letters are those of the game's item codes: "i3".
enum class Goods : char { items = 'i' };
int64_t countOf(Goods kind);    // how many numbers of the kind exist

// A player's account. Changes belong into a transaction.
class Account {
public:
    Account(Database& database, int64_t id) : database_(database), id_(id) {}
    // By the token that a login gave him; none when it is not valid.
    static std::optional<Account> ofToken(Database& database, std::string_view token);

    int64_t id() const { return id_; }
    bool isBanned() const;
    std::string newToken();

    int64_t money() const;
    void earn(int64_t money);
    bool pay(int64_t price);    // false when the balance is below it

    void add(Goods kind, int64_t number, int64_t count);
    void set(Goods kind, int64_t number, int64_t count);
    std::string list(Goods kind) const;    // "2;3;0": the counts of all numbers

    // For what only the game can know, such as a watched video: false when it would be more than `mostADay`.
    bool claim(std::string_view what, int64_t amount, int64_t mostADay, int64_t time);

    bool rename(std::string_view name);    // false when another player has the name
    void noteSeen(int64_t time);

private:
    Database& database_;
    int64_t id_;
};

}
