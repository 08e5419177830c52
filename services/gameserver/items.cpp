#include "services/gameserver/operations.h"
#include "services/gameserver/prices.h"

namespace tess {

namespace {

constexpr int64_t mostBoughtAtOnce = 1000;

// Daily gifts and watched videos: the server can't see them, so it grants what a day can bring.
constexpr int64_t mostGoldADay = 5000;
struct Gift {
    int64_t item, mostADay;
};
constexpr Gift gifts[] = {{0, 5}, {17, 1}};

std::string buy(Call& call) {
    int64_t item = call.sent.number("itemnum"), count = call.sent.number("itemscount");
    bool isSold = item >= 0 && item < countOf(Goods::items) && itemPrices[static_cast<size_t>(item)] > 0;
    bool done =
        isSold && count >= 1 && count <= mostBoughtAtOnce && call.account.pay(itemPrices[static_cast<size_t>(item)] * count);
    if (done) call.account.add(Goods::items, item, count);
    return call.purchase(done, {"0", call.account.list(Goods::items)});
}

// "i17;1": an item's code and a count. The letter may be missing.
std::string takeGift(Call& call) {
    std::string_view text = call.sent.text("give");
    if (text.starts_with(static_cast<char>(Goods::items))) text.remove_prefix(1);
    size_t middle = std::min(text.find(';'), text.size() - 1);
    auto item = wholeNumber(text.substr(0, middle)), count = wholeNumber(text.substr(middle + 1));
    for (const Gift& gift : gifts) {
        if (item != gift.item || !count) continue;
        if (!call.account.claim("i" + std::to_string(gift.item), *count, gift.mostADay, call.time)) break;
        call.account.add(Goods::items, gift.item, *count);
        return "1";
    }
    return "0";
}

std::string takeGold(Call& call) {
    int64_t gold = call.sent.number("gold");
    if (!call.account.claim("gold", gold, mostGoldADay, call.time)) return "0";
    call.account.earn(gold);
    return "1";
}

}

std::string changeItems(Call& call) {
    if (call.sent.has("give")) return takeGift(call);
    if (call.sent.has("gold")) return takeGold(call);
    return buy(call);
}

}
