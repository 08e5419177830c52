/*
 * Reads the packs that are for sale and decides which of them are worth showing to this player.
 * The login part fills `packs` and copies the prices of single items into the profile. `list` then
 * sifts the packs by what the profile already owns, by the time that starter packs run and by
 * rewards that wait on the glory track. A starter pack that was bought is remembered in the
 * settings, where `ValidateStartePack` looks for it.
 */
#include "game/progress/PackBox.h"

#include "engine/base/Json.h"
#include "engine/base/Settings.h"
#include "game/catalogue/ChestParamsObj.h"
#include "game/core/AuxFunc.h"
#include "game/core/DataUtils.h"
#include "game/core/Tess.h"
#include "game/platform/IPlatform.h"
#include "game/server/GameParamsScript.h"
#include "game/server/InventoryScript.h"
#include "game/server/login.h"

#include <algorithm>

namespace tess {

namespace {

FastInventar readThing(std::string_view code) {
    FastInventar thing = FastInventar::Parse(code);
    if (thing.is(InventarType::money)) thing.Num = DataUtils::ParseInt(code.substr(1));
    return thing;
}

PackInfo readPack(const Json& json) {
    auto number = [&](const char* key) { return DataUtils::ParseInt(json[key].text()); };
    PackInfo pack;
    pack.id = number("id");
    pack.price = number("price");
    if (!json["type"].isNull()) pack.type = number("type");
    if (!json["icon"].isNull()) pack.icon = json["icon"].text();
    const std::string value = json["value"].text();
    const List<std::string_view> pieces = StringExtensions::Pieces(value, ';');
    // `items` and `cnt` grow together, so the same index gives a thing and its count. A last code
    // without a count is dropped.
    for (size_t i = 0; i + 1 < pieces.size(); i += 2) {
        pack.items.push_back(readThing(pieces[i]));
        pack.cnt.push_back(DataUtils::ParseInt(pieces[i + 1]));
    }
    // The login part and `FindPackOfItem` read the first thing of a single pack without a test.
    // Other kinds may be empty, and `list` skips those.
    if (pack.type == PackInfo::single && pack.items.empty()) throw std::invalid_argument("a pack has no contents");
    return pack;
}

// All packs are read before a price changes, so a malformed pack changes nothing. `at` throws for
// an item outside the price table, and then `packs` keeps its old contents.
const LoginPart part("pcs", [](const Json& list) {
    List<PackInfo> packs;
    for (const Json& pack : list) packs.push_back(readPack(pack));
    for (const PackInfo& pack : packs) {
        const bool sellsItem = pack.type == PackInfo::single && pack.items[0].is(InventarType::items);
        if (sellsItem)
            Tess::GPS->inventarItemPrice1.at(static_cast<size_t>(pack.items[0].Num)) = PriceValue(pack.price, true);
    }
    PackBox::packs = std::move(packs);
});

// A number outside the table counts as not owned.
template<class Table>
bool has(const Table& owned, int number) {
    return number >= 0 && static_cast<size_t>(number) < owned.size() && owned[static_cast<size_t>(number)] > 0;
}

// True for a character whose reward on the glory track is open, so that the player only has to take it.
bool waitsOnGloryTrack(const FastInventar& thing) {
    const GameParamsScript& profile = *Tess::GPS;
    if (!thing.is(InventarType::character) || !profile.gloryCharacters) return false;
    return std::ranges::any_of(profile.GloryTrack(), [&](const GloryReward& reward) {
        // Both ends are included: with `nextGloryOpen` 100 and `glory` 250, rewards from 100 to
        // 250 wait to be taken.
        return reward.thing == thing && reward.threshold >= profile.nextGloryOpen && reward.threshold <= profile.glory;
    });
}

std::string boughtKey(const PackInfo& pack) { return "bought Pack" + std::to_string(pack.id); }

}

// The kind of pack chooses the rule: the first thing decides, or the starter rules apply, or one
// thing that is still of use is enough.
bool PackBox::isWorthBuying(const PackInfo& pack) {
    if (pack.type == PackInfo::ofItsFirst) return ValidateType0(pack.items);
    if (pack.type == PackInfo::starter) return ValidateStartePack(pack);
    return ValidateAll(pack.items, false);
}

List<PackInfo> PackBox::list(bool onlyVisible) {
    List<PackInfo> found;
    for (const PackInfo& pack : packs) {
        const bool isHidden = onlyVisible && (pack.type == PackInfo::single || !Tess::SN->MoneyNameForPack(pack));
        // The test for an empty pack must come first, because `ValidateType0` and the glory track
        // check read the first thing.
        if (pack.items.empty() || isHidden || !isWorthBuying(pack) || waitsOnGloryTrack(pack.items[0])) continue;
        auto isLower = [&](const PackInfo& other) { return other.type < pack.type; };
        // Inserting before the first lower type sorts by falling type and keeps the order among
        // equals: the types 1, 3, 1 become 3, 1, 1.
        found.insert(std::ranges::find_if(found, isLower), pack);
    }
    return found;
}

List<PackInfo> PackBox::starterPacks() {
    List<PackInfo> packs = list(true);
    // `list` has dropped empty packs, so the first thing exists. The local `packs` hides the
    // member of that name, which stays unchanged.
    std::erase_if(packs, [](const PackInfo& pack) {
        return pack.type != PackInfo::starter || !pack.items[0].is(InventarType::items);
    });
    return packs;
}

// Without a match the result is a default PackInfo, not an error.
PackInfo PackBox::FindPackOfItem(const FastInventar& item) {
    for (const PackInfo& pack : packs) {
        if (pack.type == PackInfo::single && pack.items[0] == item) return pack;
    }
    return {};
}

// `look` must be a valid index of the appearances. The result is −1 when no character has that
// look.
int PackBox::wearerOf(int look) {
    for (const Asset<CharacterParamsObj>& character : Tess::IS->characters) {
        if (character->appearanceObj.contains(Tess::IS->appearance[static_cast<size_t>(look)])) return character->id;
    }
    return -1;
}

// Clothes are of use if the player owns the character that wears them. Packs that start with
// another kind of thing, and empty ones, pass.
bool PackBox::hasUseFor(const PackInfo& pack) {
    if (pack.items.empty() || !pack.items[0].is(InventarType::characterSkin)) return true;
    const int wearer = wearerOf(pack.items[0].Num);
    return wearer >= 0 && Tess::GPS->playerCharacters[static_cast<size_t>(wearer)] > 0;
}

// Needs at least one thing. `character` is looked up among the skins here, but among the
// characters in `ValidateAll`.
bool PackBox::ValidateType0(const List<FastInventar>& items) {
    const FastInventar& first = items[0];
    if (first.is(InventarType::weapons)) return !Tess::GPS->hasWeapon(first.Num);
    if (first.is(InventarType::weaponSkin)) return !has(Tess::GPS->weaponsSkin, first.Num);
    if (first.is(InventarType::character)) return !has(Tess::GPS->playerSkins, first.Num);
    return true;
}

// One thing that the player lacks is enough. A pack of an owned weapon and 50 coins passes without
// `skipitems` and fails with it, because items and money then don't count.
bool PackBox::ValidateAll(const List<FastInventar>& items, bool skipitems) {
    const GameParamsScript& profile = *Tess::GPS;
    return std::ranges::any_of(items, [&](const FastInventar& item) {
        switch (static_cast<InventarType>(item.Type)) {
        case InventarType::weapons: return !profile.hasWeapon(item.Num);
        case InventarType::weaponSkin: return !has(profile.weaponsSkin, item.Num);
        case InventarType::character: return !has(profile.playerCharacters, item.Num);
        case InventarType::characterSkin: return !has(profile.hasAppearance, item.Num);
        case InventarType::money:
        case InventarType::items: return !skipitems;
        default: return true;
        }
    });
}

bool PackBox::ValidateStartePack(const PackInfo& pack) {
    return DateTime::localNow() <= starterEnd() && ValidateAll(pack.items, true) && settings().getInt(boughtKey(pack)) == 0;
}

// The list holds year, month and day. Whoever registered before that day starts on it. Registering
// on that day at 15:00 isn't earlier, so the time of registration is kept.
DateTime PackBox::starterBegin() {
    const List<int>& day = Tess::GPS->dataStarterPakc;
    const DateTime earliest(day[0], day[1], day[2]), registered = Tess::GPS->registerTime;
    return registered.date() < earliest ? earliest : registered;
}

DateTime PackBox::starterEnd() { return starterBegin().plusDays(Tess::GPS->duration); }

// `cnt` must be as long as `items`, as `readPack` leaves them.
void PackBox::noteArrival(const PackInfo& pack) {
    for (size_t i = 0; i < pack.items.size(); ++i)
        Tess::GPS->arrivals.emplace_back(static_cast<InventarType>(pack.items[i].Type), pack.items[i].Num, pack.cnt[i]);
}

// This mark ends the offer of this pack even if its days aren't over. Other kinds can be bought
// again and leave no mark.
void PackBox::noteStarterBought(const PackInfo& pack) {
    if (pack.type == PackInfo::starter) settings().set(boughtKey(pack), 1);
}

}
