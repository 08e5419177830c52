/*
 * Turns a weapon's parameters, a character's level and the shares of its cards into damage,
 * pauses, spread and ammunition counts. The functions keep no state and only read what they get;
 * Scatter alone carries a value from call to call. Damage leaves through narrowed and pauses
 * through shortened, so their limits hold whatever shares the cards add up to.
 */
#include "game/weapons/ballistics.h"

#include "engine/base/maths.h"
#include "game/catalogue/CardProgress.h"
#include "game/catalogue/CardsParamObj.h"
#include "game/catalogue/WeaponParamsObj.h"
#include "game/rules/CharacterConfic.h"

#include <algorithm>
#include <cmath>

namespace tess::ballistics {

namespace {

using Kind = CardsParamObj::TypeBuffs;

// The largest int16_t, so that the cast in narrowed can't overflow.
constexpr int mostDamage = 32767;
// Seconds. Without this floor a card share of 1 or more would make the pause zero or negative.
constexpr float quickest = 0.05f;

bool isMelee(const WeaponParamsObj& weapon) { return weapon.weaponGroup == WeaponGroup::melee; }
// A pause of 0.5 with a share of 0.2 becomes 0.4; with a share of 0.95 it would be 0.025 and is
// raised to 0.05.
float shortened(float pause, const WeaponParamsObj& weapon, const CharacterConfic& shooter) {
    float faster = shooter[isMelee(weapon) ? Kind::RateoffireMelee : Kind::Rateoffire];
    return std::max(quickest, pause * (1 - faster));
}
// Clamps before the cast, since converting a float that doesn't fit is undefined. The fraction is
// dropped: 57.9 becomes 57.
int16_t narrowed(float damage) { return static_cast<int16_t>(std::clamp(damage, 0.f, static_cast<float>(mostDamage))); }

}

int16_t shotDamage(const WeaponParamsObj& weapon, int level, int topLevel, const CharacterConfic& shooter) {
    // front() and back() below need at least one entry.
    if (weapon.Damage.empty()) return 0;
    int base =
        static_cast<int>(LevelRange::GetImpactFromLevel(weapon.Damage.front(), weapon.Damage.back(), level, topLevel));
    // The bonus is cut to whole points before it is added: 33 with a share of 0.1 gives 33 + 3 =
    // 36.
    float bonus = shooter[isMelee(weapon) ? Kind::AddDamageMelee : Kind::AddDamage];
    return narrowed(static_cast<float>(base + static_cast<int>(static_cast<float>(base) * bonus)));
}

int mostOfOneHit(const WeaponParamsObj& weapon, int shotDamage) {
    // Whole division drops the rest: a shot of 100 allows 12 for each pellet.
    return weapon.weaponGroup == WeaponGroup::shotgun ? shotDamage / pellets : shotDamage;
}

int16_t damageAt(int damage, float distance, float fatalDistance) {
    // The division waits until more than a metre past the limit, since dividing by less than 1
    // would raise the damage. With a limit of 20 metres, 90 points stay 90 at 21 metres and become
    // 45 at 22.
    float past = distance - fatalDistance;
    return narrowed(past > 1 ? rounded(static_cast<float>(damage) / past) : static_cast<float>(damage));
}

int16_t damageTaken(int sent, std::optional<int> most, bool isHeadshot, float protection) {
    // The limit applies before the doubling: 500 sent with a limit of 100 costs 200 as a headshot.
    int damage = (most ? std::min(sent, *most) : sent) * (isHeadshot ? 2 : 1);
    return narrowed(static_cast<float>(damage - static_cast<int>(static_cast<float>(damage) * protection)));
}

float interval(const WeaponParamsObj& weapon, const CharacterConfic& shooter) {
    return shortened(weapon.DeltaShot, weapon, shooter);
}

float shortestInterval(const WeaponParamsObj& weapon, const CharacterConfic& shooter) {
    // The minimum of an empty list is undefined, so a weapon without upgrade steps falls back to
    // its plain pause.
    return shortened(weapon.DeltaShotArray.empty() ? weapon.DeltaShot : std::ranges::min(weapon.DeltaShotArray), weapon,
                     shooter);
}

void Scatter::add(float degrees) { degrees_ = std::clamp(degrees_ + degrees, 0.f, most); }
// Exponential, so the frame rate doesn't matter: two steps of 0.1 seconds fade as much as one of
// 0.2.
void Scatter::fade(float rate, float seconds) { degrees_ *= std::exp(-rate * seconds); }

float spread(const WeaponParamsObj& weapon, const CharacterConfic& shooter) {
    return std::max(0.f, weapon.Accuracy * (1 - shooter[Kind::Accuracy]));
}

Rounds reloaded(Rounds before, int clipSize, bool isLimited) {
    // Zero if the clip already holds more than its size, so a reload never takes rounds out of it.
    int missing = std::max(0, clipSize - before.clip);
    // With 5 of 30 in the clip and 20 in reserve, a limited reload takes 20 and leaves 25 and 0.
    // An unlimited one takes 25 and leaves 30 and 0, because the reserve stops at zero.
    int taken = isLimited ? std::min(missing, before.reserve) : missing;
    return {before.clip + taken, std::max(0, before.reserve - taken)};
}

Rounds pickedUp(int rounds, int clipSize) {
    int clip = std::min(rounds, clipSize);
    return {clip, rounds - clip};
}

}
