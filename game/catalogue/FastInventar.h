#pragma once

#include "game/catalogue/kinds.h"

#include <string>
#include <string_view>

namespace tess {

template<class T>
class Describe;

// A thing of a catalogue: its kind, and its number in that catalogue.
struct FastInventar {
    int Type = -1;    // an InventarType
    int Num = 0;

    constexpr FastInventar() = default;
    constexpr FastInventar(int type, int number) : Type(type), Num(number) {}
    constexpr FastInventar(InventarType type, int number) : FastInventar(static_cast<int>(type), number) {}
    static const FastInventar NONE;

    bool is(InventarType type) const { return Type == static_cast<int>(type); }

    // Packs, rewards and requests name a thing by a code such as "w5" or "i12". Kinds without a letter are written as items,
    // and a number without a letter is read as an item. Parse throws std::invalid_argument when there is no number.
    std::string ToString() const;
    static FastInventar Parse(std::string_view code);

    friend bool operator==(const FastInventar&, const FastInventar&) = default;
    static void describe(Describe<FastInventar>& reference);
};

inline constexpr FastInventar FastInventar::NONE{};

struct FastInventarCnt {
    FastInventar fi;
    int cnt = 0;    // pieces, or days of rent; −1: for good

    FastInventarCnt() = default;
    FastInventarCnt(InventarType type, int number, int count) : fi(type, number), cnt(count) {}
    static void describe(Describe<FastInventarCnt>& counted);
};

}

template<>
struct std::hash<tess::FastInventar> {
    size_t operator()(tess::FastInventar reference) const noexcept {
        return static_cast<size_t>(reference.Type + 10 * reference.Num);
    }
};
