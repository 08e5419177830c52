#include "services/gameserver/operations.h"

namespace tess {

namespace {

// Limits for daily gifts and rewards for videos, which the server can't check.
constexpr int64_t mostGoldADay = 1000;
struct Gift {
    int64_t item, mostADay;
};
constexpr Gift gifts[] = {{0, 5}, {17, 1}, {1, 6}, {9, 6}, {10, 6}};

bool takeDaily(Call& call, std::optional<int64_t> item, std::optional<int64_t> count) {
    for (const Gift& gift : gifts) {
        if (item != gift.item || !count) continue;
        if (!call.account.claim("i" + std::to_string(gift.item), *count, gift.mostADay, call.time)) return false;
        call.account.add(Goods::items, gift.item, *count);
        return true;
    }
    return false;
}

// Older games request the gift of the day like any other gift.
bool isDayGift(const Call& call, const std::string& thing) {
    const int64_t open = call.account.get(Entry::bonusOpen);
    const bool isChest = open % 2 == 1;    // chests are given without a request
    return open > 0 && !isChest && call.catalogue["loginBonus"][static_cast<size_t>(open - 1)].text() == thing;
}

// All goods of the kinds that packs can contain.
std::string packAnswer(Call& call) {
    auto list = [&](Goods kind) { return Json(call.account.all(kind, call.catalogue.count(kind))); };
    return Json::object({{"t", std::to_string(call.time)},
                         {"m", call.account.money()},
                         {"i", list(Goods::items)},
                         {"k", list(Goods::characters)},
                         {"c", list(Goods::looks)},
                         {"w", list(Goods::weapons)},
                         {"q", list(Goods::weaponSkins)}})
        .write();
}

}

std::string buyItem(Call& call, int64_t item, int64_t count) { return buyItemFor(call, item, count, INT64_MAX); }

// Refuses the purchase when the price has risen since the game showed it, for example because an offer has ended.
std::string buyItemFor(Call& call, int64_t item, int64_t count, int64_t shownPrice) {
    const int64_t price = call.price(Goods::items, item);
    const bool mayBuy =
        price > 0 && count >= 1 && count <= protocol::mostBoughtAtOnce && call.hasLevelFor(Goods::items, item);
    const bool done = mayBuy && price * count <= shownPrice && call.account.pay(price * count);
    if (done) call.account.add(Goods::items, item, count);
    return call.purchase(done, {"0", call.all(Goods::items)});
}

// Reads "i17;1" as an item's code and a count. The letter may be missing.
std::string takeGift(Call& call, const std::string& thing) {
    if (isDayGift(call, thing)) return takeDayGift(call, call.account.get(Entry::bonusOpen));
    std::string_view text = thing;
    if (text.starts_with(static_cast<char>(Goods::items))) text.remove_prefix(1);
    const size_t middle = std::min(text.find(';'), text.size() - 1);
    return takeDaily(call, wholeNumber(text.substr(0, middle)), wholeNumber(text.substr(middle + 1))) ? "1" : "0";
}

std::string takeGold(Call& call, int64_t gold) {
    if (isDayGift(call, "$;" + std::to_string(gold))) return takeDayGift(call, call.account.get(Entry::bonusOpen));
    if (!call.account.claim("gold", gold, mostGoldADay, call.time)) return "0";
    call.account.earn(gold);
    return "1";
}

// Answers ["w12"], the letter and the number as in the login reply, or "0" for a refusal.
std::string unlock(Call& call, const std::string& thing, int64_t) {
    constexpr std::pair<char, Goods> kinds[] = {
        {'w', Goods::openWeapons}, {'i', Goods::openItems}, {'s', Goods::openSpecial}, {'m', Goods::openMissions}};
    const int64_t number = wholeNumber(std::string_view(thing).substr(std::min<size_t>(thing.size(), 1))).value_or(-1);
    for (const auto& [letter, kind] : kinds) {
        if (!thing.starts_with(letter)) continue;
        const int64_t price = call.catalogue.unlockPrice(kind, number);
        if (price == 0 || call.owns(kind, number) || !call.account.pay(price)) return "0";
        call.account.set(kind, number, forEver);
        return Json::array(thing).write();
    }
    return "0";
}

std::string useItem(Call& call, int64_t item) { return call.account.use(Goods::items, item) ? "1" : "cannotUseItem"; }

std::string rentSpecial(Call& call, int64_t special, int64_t tariff) {
    constexpr int64_t day = 86400;
    constexpr int64_t seconds[] = {day, 7 * day};    // later tariffs are for good
    const int64_t price = call.catalogue.rent(special, tariff);
    const bool mayRent =
        price > 0 && call.account.get(Goods::special, special) != forEver && call.hasLevelFor(Goods::special, special);
    const bool done = mayRent && call.account.pay(price);
    if (done && static_cast<size_t>(tariff) < std::size(seconds))
        call.account.extend(Goods::special, special, seconds[tariff], call.time);
    else if (done)
        call.account.set(Goods::special, special, forEver);
    return call.purchase(done, {"0", call.all(Goods::special)});
}

std::string tellPacks(Call& call) { return packAnswer(call); }

std::string takePackGift(Call& call, int64_t item, int64_t count) {
    takeDaily(call, item, count);
    return packAnswer(call);
}

}
