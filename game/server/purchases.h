#pragma once

#include "game/catalogue/FastInventar.h"

namespace tess {

class Json;
struct PlayerProfile;
struct ServerTime;
struct SignedAnswer;

// Each function books the answer to one kind of purchase into the profile, and changes nothing else. An answer tells the new
// balance, and all that the player owns of the kind that was bought. Their requests stand beside them in purchases.cpp.
void bookItems(PlayerProfile& profile, const SignedAnswer& answer);
void bookSpecials(PlayerProfile& profile, const SignedAnswer& answer);
void bookVip(PlayerProfile& profile, const SignedAnswer& answer);
void bookWeapons(PlayerProfile& profile, const SignedAnswer& answer);
void bookAmmunition(PlayerProfile& profile, const SignedAnswer& answer);
void bookUpgrade(PlayerProfile& profile, const Json& answer);    // the balance; the weapons keep their levels themselves
void bookWeaponSkin(PlayerProfile& profile, int skin, const Json& answer);
void bookSkins(PlayerProfile& profile, const SignedAnswer& answer);
void bookClothes(PlayerProfile& profile, const SignedAnswer& answer);
void bookParameters(PlayerProfile& profile, const SignedAnswer& answer);
void bookPack(PlayerProfile& profile, const Json& answer);

void bookGift(PlayerProfile& profile, FastInventar thing, int count);    // count: pieces, or days; −1: a weapon for good

// Books "owned" of the login reply, which has the lists of the answers above under the numbers of their requests.
void bookOwned(PlayerProfile& profile, const Json& owned, const ServerTime& now);

}
