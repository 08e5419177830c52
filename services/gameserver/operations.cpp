/*
 * Finds the operation that answers a request, and holds rules that operations share: what a thing
 * costs now, whether the player has the level for it or owns it, and how things are given. The
 * operation is chosen from one fixed table by number, method and sent fields, and its handler then
 * works on the Call. A handler for a purchase asks for price and level, takes the money, books the
 * thing and ends in purchase. Ownership of skins and looks is partly derived from the catalogue,
 * so a stored entry alone doesn't decide it.
 */
#include "services/gameserver/operations.h"

#include <algorithm>

namespace tess {

// Null means that no entry has this number and method. If there are such entries but each lacks a
// field, BadRequest is thrown. The table is static, so the returned pointer stays valid after the
// call.
const Operation* findOperation(int64_t number, HttpMethod method, const Parameters& sent) {
    static const Operation operations[] = {
        {requests::buyItem, buyItem},
        {requests::buyItemFor, buyItemFor},
        {requests::takeDayGift, takeDayGift},
        {requests::takeGift, takeGift},
        {requests::takeGold, takeGold},
        {requests::useItem, useItem},
        {requests::rentSpecial, rentSpecial},
        {requests::tellMoney, tellMoney},
        {requests::buyVip, buyVip},
        {requests::tellVip, tellVip},
        {requests::tellPacks, tellPacks},
        {requests::takePackGift, takePackGift},
        {requests::openChest, openChest},
        {requests::openCase, openCase},
        {requests::wearCard, wearCard},
        {requests::mergeCards, mergeCards},
        {requests::sellCards, sellCards},
        {requests::craftCard, craftCard},
        {requests::saveQuickSlots, saveQuickSlots},
        {requests::buyWeapon, buyWeapon},
        {requests::buyWeaponFor, buyWeaponFor},
        {requests::buyAmmunition, buyAmmunition},
        {requests::upgradeWeapon, upgradeWeapon},
        {requests::upgradeWeaponFrom, upgradeWeaponFrom},
        {requests::chooseWeaponSkin, chooseWeaponSkin},
        {requests::rename, rename},
        {requests::raiseParameter, raiseParameter},
        {requests::raiseParameterEarly, raiseParameterEarly},
        {requests::raiseParameterFrom, raiseParameterFrom},
        {requests::raiseParameterEarlyFrom, raiseParameterEarlyFrom},
        {requests::buySkin, buySkin},
        {requests::chooseSkin, chooseSkin},
        {requests::buyClothes, buyClothes},
        {requests::chooseClothes, chooseClothes},
        {requests::selectCharacter, selectCharacter},
        {requests::upgradeCharacter, upgradeCharacter},
        {requests::unlock, unlock},
        {requests::buyWeaponSkin, buyWeaponSkin},
        {requests::tellStore, tellStore},
        {requests::buyInStore, buyInStore},
        {requests::tellPayments, tellPayments},
        {requests::finishPayment, finishPayment},
        {requests::endRound, endRound},
        {requests::finishTask, finishTask},
        {requests::claimTask, claimTask},
        {requests::tellTask, tellTask},
        {requests::endMission, endMission},
        {requests::notePresence, notePresence},
        {requests::findFriends, findFriends},
        {requests::tellFriends, tellFriends},
        {requests::tellNames, tellNames},
        {requests::askFriend, askFriend},
        {requests::answerFriend, answerFriend},
        {requests::setViralState, setViralState},
        {requests::tellViralState, tellViralState},
        {requests::noteSocialMission, noteSocialMission},
        {requests::takeSocialReward, takeSocialReward},
        {requests::tellBest, tellBest},
        {requests::ban, ban},
        {requests::tellBan, tellBan},
        {requests::kick, kick},
        {requests::listClans, listClans},
        {requests::searchClans, searchClans},
        {requests::foundClan, foundClan},
        {requests::tellOwnClan, tellOwnClan},
        {requests::decideOnMember, decideOnMember},
        {requests::changeClan, changeClan},
        {requests::applyToClan, applyToClan},
        {requests::leaveClan, leaveClan},
        {requests::deleteClan, deleteClan},
        {requests::endClanWar, endClanWar},
        {requests::confirmClanWar, confirmClanWar},
    };
    bool isKnown = false;
    const Operation* found = nullptr;    // of several fitting operations, the one with the most fields
    for (const Operation& operation : operations) {
        if (operation.number != number || operation.method != method) continue;
        isKnown = true;
        // An operation without fields fits every request with its number and method, as all_of is
        // true for an empty list.
        const bool fits = std::ranges::all_of(operation.fields, [&](const std::string& name) { return sent.has(name); });
        // When three fields are sent, an entry that needs all three beats one that needs two of
        // them. On a tie the earlier entry stays.
        if (fits && (!found || operation.fields.size() > found->fields.size())) found = &operation;
    }
    if (isKnown && !found) throw BadRequest("missing fields, number " + std::to_string(number));
    return found;
}

// Call it after the payment, since it puts the balance of this moment in front of the fields.
std::string Call::purchase(bool done, std::vector<std::string> fields) const {
    fields.insert(fields.begin(), std::to_string(account.money()));
    return protocol::signedAnswer(done ? "0" : "1", account.id(), fields, time, signingKey);
}

// The price with the current discounts. In "w3=0.7,i1", weapon 3 costs 0.7 of its price, and item 1 half of its price.
int64_t Call::price(Goods kind, int64_t number) const {
    const int64_t full = catalogue.price(kind, number);
    const std::string code = static_cast<char>(kind) + std::to_string(number);
    for (const std::string& thing : catalogue.offered(Catalogue::Offer::discount, time)) {
        // In "w3=0.7" the end is 2, and the factor is read from place 3. Without "=" the whole
        // text is the code, and the factor is 0.5. The first offer with this code decides.
        const size_t end = std::min(thing.find('='), thing.size());
        if (thing.substr(0, end) == code)
            return protocol::reduced(full, end < thing.size() ? std::stof(thing.substr(end + 1)) : 0.5f);
    }
    return full;
}

// The kind must be listed in unlockable, because the entry found is used at once. A stored level
// of 4 is enough for a needed level of 5.
bool Call::hasLevelFor(Goods kind, int64_t number) const {
    const auto open = std::ranges::find(unlockable, kind, &std::pair<Goods, Goods>::first);
    return owns(open->second, number) || account.get(Entry::level) + 1 >= catalogue.neededLevel(kind, number);
}

namespace {

// The values are places in a row of lookParts, so their order must match the catalogue.
enum LookPart : size_t { skin, headwear };

int64_t partOf(const Catalogue& catalogue, int64_t look, LookPart part) {
    return catalogue["lookParts"][static_cast<size_t>(look)][part].as<int64_t>();
}

// True when a look of the player has this part. Each character comes with its first look.
bool hasPart(const Account& account, const Catalogue& catalogue, LookPart part, int64_t number) {
    const Json& characters = catalogue["characters"];
    for (size_t character = 0; character < characters.size(); ++character) {
        const bool isHis = account.get(Goods::characters, static_cast<int64_t>(character)) > 0;
        for (size_t place = 0; place < characters[character].size(); ++place) {
            const auto look = characters[character][place].as<int64_t>();
            // Looks are read from the account and not through owns, which calls this function for
            // looks and could then go round without end.
            const bool hasLook = (place == 0 && isHis) || account.get(Goods::looks, look) > 0;
            if (hasLook && partOf(catalogue, look, part) == number) return true;
        }
    }
    return false;
}

}

// A player with one look of skin 3 and headwear 1, and another of skin 4 and headwear 2, also has
// a look of skin 3 and headwear 2. The inner call asks for a skin and so goes no deeper.
bool owns(const Account& account, const Catalogue& catalogue, Goods kind, int64_t number) {
    if (account.get(kind, number) > 0) return true;
    if (kind == Goods::skins) return hasPart(account, catalogue, skin, number);
    // The catalogue is asked first, because partOf uses the number as a place in lookParts.
    return kind == Goods::looks && catalogue.has(kind, number) &&
           hasPart(account, catalogue, headwear, partOf(catalogue, number, headwear)) &&
           owns(account, catalogue, Goods::skins, partOf(catalogue, number, skin));
}

void givePack(Account& account, const Catalogue& catalogue, int64_t id) {
    for (const Json& pack : catalogue["packs"]) {
        if (pack["id"].as<int64_t>() == id) return give(account, catalogue, pack["value"].text());
    }
    // An unknown id throws, so it can't pass for a pack that was given.
    throw std::invalid_argument("there is no pack " + std::to_string(id));
}

// Things are booked one by one, so those before a faulty code are already on the account when the
// exception is thrown.
void give(Account& account, const Catalogue& catalogue, std::string_view things) {
    while (!things.empty()) {
        auto next = [&] {
            const size_t end = std::min(things.find(';'), things.size());
            const std::string_view piece = things.substr(0, end);
            // The last piece may lack its ";", and the minimum keeps the cut within the text.
            things.remove_prefix(std::min(end + 1, things.size()));
            return piece;
        };
        const std::string_view code = next();
        // The code must be read before this line, since each call of next moves on in the text.
        // "$500;500" earns 500 once, while "$;500" has no number and earns its count.
        const int64_t count = wholeNumber(next()).value_or(1), number = wholeNumber(code.substr(1)).value_or(-1);
        if (code[0] == '$') {
            account.earn(number > 0 ? number : count);
            continue;
        }
        const auto kind = static_cast<Goods>(code[0]);
        const bool isGift = kind == Goods::items || kind == Goods::weapons || kind == Goods::weaponSkins ||
                            kind == Goods::characters || kind == Goods::looks;
        if (!isGift || !catalogue.has(kind, number)) throw std::invalid_argument("there is no " + std::string(code));
        // Only items are counted. In "w12;3" the count has no effect, and weapon 12 is set once
        // for good.
        if (kind == Goods::items)
            account.add(kind, number, count);
        else
            account.set(kind, number, forEver);
    }
}

}
