#pragma once

#include "engine/base/List.h"
#include "game/catalogue/FastInventar.h"

#include <optional>

namespace tess {

struct GameCatalogue;
struct PlayerGoods;

// The slots that the player fills for battles, and the weapons that a battle makes of them. The first slots are for weapons: one
// for close quarters, then those for guns. Three slots for items and two for rented things follow.
class QuickInventory {
public:
    static constexpr size_t quickSlots = 11, weaponSlots = 3, firstGun = 1, firstRented = 6, lastRented = 7;

    explicit QuickInventory(const GameCatalogue& catalogue) : catalogue_(catalogue) {}
    QuickInventory(const QuickInventory&) = delete;

    List<FastInventar> fastInventar = List<FastInventar>(quickSlots);

    // Filling the slots
    std::optional<int> place(FastInventar thing);    // the thing's slot, or the first free one; empty when all are full
    bool placeNew(const FastInventar& thing);        // false when no slot of its kind is free
    bool isForBattles(const FastInventar& thing) const;    // cases, chests, keys and second lives aren't
    void placeSaved(const List<FastInventar>& saved, const PlayerGoods& owned);

    // Emptying the slots
    bool dropLost(const PlayerGoods& owned);    // things that the player no longer owns; true when there were any
    void dropItem(int item);
    // Removes the chosen thing, which is about to get another slot. True when it wasn't there.
    static bool checkDublicate(List<FastInventar>& slots, const FastInventar& chosen);

    // The weapons with which the player begins a battle as a human: his own ones, in empty slots those of his appearance,
    // and a pistol when no gun is among the lent ones.
    List<FastInventar> weaponsForBattle(const PlayerGoods& owned, int character) const;
    List<FastInventar> ownWeapons(const PlayerGoods& owned) const;
    void lendWeapons(List<FastInventar>& carried, int character, int look, size_t most = firstGun + 1) const;
    void lendGun(List<FastInventar>& carried, const PlayerGoods& owned) const;
    int placeOfBestGun(const List<FastInventar>& places) const;    // −1 when there is no gun

private:
    bool putIntoFreePlace(List<FastInventar>& places, const FastInventar& thing) const;

    const GameCatalogue& catalogue_;
};

}
