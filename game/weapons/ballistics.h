#pragma once

#include <cstdint>
#include <optional>

namespace tess {

class WeaponParamsObj;
struct CharacterConfic;

// What a shot is worth and where it may go: rules on plain values.
namespace ballistics {

// Damage

// Of a weapon in the hands of a character of that level, with what his cards add.
int16_t shotDamage(const WeaponParamsObj& weapon, int level, int topLevel, const CharacterConfic& shooter);
// What one hit of it can deal: a shotgun's shot is eight pellets.
int mostOfOneHit(const WeaponParamsObj& weapon, int shotDamage);
inline constexpr int pellets = 8;
// Of all that is no weapon: grenades, mines, devices, monsters.
inline constexpr int strongestBlast = 260;

// Full up to `fatalDistance`; two metres behind it half is left, three metres a third.
int16_t damageAt(int damage, float distance, float fatalDistance);

// What a hit takes from its victim. Nobody can send more than his weapon deals; `most` is none for what is no weapon.
// A headshot counts twice, and `protection` is the part that the victim's cards keep off.
int16_t damageTaken(int sent, std::optional<int> most, bool isHeadshot, float protection);

// Between shots

float interval(const WeaponParamsObj& weapon, const CharacterConfic& shooter);    // seconds

// Shots scatter more the faster they follow each other.
class Scatter {
public:
    float degrees() const { return degrees_; }    // on top of the weapon's own spread
    void add(float degrees);
    void fade(float rate, float seconds);

    static constexpr float most = 8;

private:
    float degrees_ = 0;
};
float spread(const WeaponParamsObj& weapon, const CharacterConfic& shooter);    // degrees

// Ammunition

struct Rounds {
    int clip = 0, reserve = 0;
    friend bool operator==(const Rounds&, const Rounds&) = default;
};
// Limited ones come from the reserve. Where they aren't, a reload always fills the clip.
Rounds reloaded(Rounds before, int clipSize, bool isLimited);
Rounds pickedUp(int rounds, int clipSize);    // with a gun

}

}
