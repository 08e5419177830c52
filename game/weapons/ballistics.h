#pragma once

#include <cstdint>
#include <optional>

namespace tess {

class WeaponParamsObj;
struct CharacterConfic;

// Rules for the damage, the spread and the rounds of shots, on plain values.
namespace ballistics {

// Damage

// Damage of a shot by a character of that level, with the share of its cards.
int16_t shotDamage(const WeaponParamsObj& weapon, int level, int topLevel, const CharacterConfic& shooter);
// The most that one hit can deal. A shotgun's shot is eight pellets, and each pellet hits apart.
int mostOfOneHit(const WeaponParamsObj& weapon, int shotDamage);
inline constexpr int pellets = 8;
// The most that a grenade, a mine, a device or a monster can deal.
inline constexpr int strongestBlast = 260;
inline constexpr int16_t bruise = 10;    // that a car deals to a monster in its way

// Full up to `fatalDistance`; two metres behind it half is left, three metres a third.
int16_t damageAt(int damage, float distance, float fatalDistance);

// Health that a hit costs. `most` is the weapon's limit, since a sender may write any number; none: no limit. A headshot counts
// twice. `protection` is the share that the victim's cards keep off.
int16_t damageTaken(int sent, std::optional<int> most, bool isHeadshot, float protection);

// Between shots

float interval(const WeaponParamsObj& weapon, const CharacterConfic& shooter);            // seconds
float shortestInterval(const WeaponParamsObj& weapon, const CharacterConfic& shooter);    // with all upgrades

// Shots scatter more the faster they follow each other.
class Scatter {
public:
    float degrees() const { return degrees_; }    // added to the weapon's own spread
    void add(float degrees);
    void fade(float rate, float seconds);

    static constexpr float most = 8;

private:
    float degrees_ = 0;
};
float spread(const WeaponParamsObj& weapon, const CharacterConfic& shooter);    // degrees, of a first shot

// Ammunition

struct Rounds {
    int clip = 0, reserve = 0;
    friend bool operator==(const Rounds&, const Rounds&) = default;
};
// A reload takes limited rounds from the reserve; with unlimited ones it always fills the clip.
Rounds reloaded(Rounds before, int clipSize, bool isLimited);
Rounds pickedUp(int rounds, int clipSize);    // splits the rounds of a gun that was picked up

}

}
