#include "services/gameserver/PlayTime.h"
#include "services/gameserver/operations.h"

#include "engine/base/digest.h"
#include "services/gameserver/cards.h"
#include "services/gameserver/names.h"

#include <algorithm>

namespace tess {

namespace {

// Raises a parameter by one step. Newer games send the step that the player has seen; any other step is refused.
std::string raise(Call& call, int64_t parameter, bool early, std::optional<int64_t> shown) {
    const int64_t step = call.account.get(Goods::parameters, parameter);
    int64_t price = call.catalogue.has(Goods::parameters, parameter) ? call.catalogue.parameterPrice(step) : 0;
    const bool isEarly = call.account.get(Entry::level) < call.catalogue.parameterLevel(step);
    if (isEarly) price *= 2;
    const bool done = price > 0 && isEarly == early && shown.value_or(step) == step && call.account.pay(price);
    if (done) call.account.add(Goods::parameters, parameter, 1);
    return call.purchase(done, {"0", "0", call.all(Goods::parameters)});
}

// Sent in place of a character after the tutorial, until the player has chosen his first one.
constexpr int64_t undecided = -1;

// The first choice is free. Before it, every player owns exactly one character.
bool hasChosenBefore(const Call& call) {
    const std::vector<int64_t> characters = call.account.all(Goods::characters, call.catalogue.count(Goods::characters));
    return std::ranges::count_if(characters, [](int64_t owned) { return owned > 0; }) > 1;
}

// Buys a thing that a player can own only once.
std::string buyOnce(Call& call, Goods kind, int64_t number) {
    const int64_t price = call.catalogue.price(kind, number);
    const bool done = price > 0 && !call.owns(kind, number) && call.account.pay(price);
    if (done) call.account.set(kind, number, forEver);
    return call.purchase(done, {"0", call.all(kind)});
}

}

std::string rename(Call& call, const std::string& name) {
    return isCleanName(name) && call.account.rename(name) ? "1;" + name : "0";
}

std::string notePresence(Call& call) {
    call.account.set(Entry::seen, call.time);
    countAbandonedWars(call);    // for the list of clans, which must not write
    return "1";
}

std::string tellMoney(Call& call) {
    const std::string money = std::to_string(call.account.money());
    return "0^0^" + money + "^" + money + "^0^0";
}

std::string buyVip(Call& call, int64_t tariff) {
    const int64_t price = call.catalogue.vipPrice(tariff);
    if (price == 0 || !call.account.pay(price)) return "0";
    extendVip(call.account, tariff, call.time);
    return "1";
}

void extendVip(Account& account, int64_t tariff, int64_t time) {
    constexpr int64_t day = 86400, days[] = {1, 7, 30};
    account.set(Entry::vipEnd, std::max(account.get(Entry::vipEnd), time) + days[tariff] * day);
}

std::string tellVip(Call& call) { return call.purchase(true, {std::to_string(call.account.get(Entry::vipEnd))}); }

std::string raiseParameter(Call& call, int64_t parameter) { return raise(call, parameter, false, {}); }
std::string raiseParameterEarly(Call& call, int64_t parameter) { return raise(call, parameter, true, {}); }
std::string raiseParameterFrom(Call& call, int64_t parameter, int64_t step) { return raise(call, parameter, false, step); }
std::string raiseParameterEarlyFrom(Call& call, int64_t parameter, int64_t step) {
    return raise(call, parameter, true, step);
}
std::string buySkin(Call& call, int64_t skin) { return buyOnce(call, Goods::skins, skin); }
std::string buyClothes(Call& call, int64_t clothes) { return buyOnce(call, Goods::clothes, clothes); }

std::string chooseSkin(Call& call, int64_t skin) {
    const int64_t character = call.catalogue.characterOfSkin(skin);
    if (!call.owns(Goods::characters, character)) return "1";
    call.account.set(Entry::character, character);
    if (call.owns(Goods::skins, skin)) call.account.set(Goods::wornClothes, character * clothesPlaces, skin + 1);
    return "1";
}

// Reads a number for each of the seven places, −1 for nothing. Headwear belongs to the appearance and can't be chosen.
std::string chooseClothes(Call& call, int64_t character, const std::string& clothes) {
    if (!call.owns(Goods::characters, character)) return "0";
    std::string_view rest = clothes;
    for (int place = 0; place < clothesPlaces; ++place) {
        const size_t end = std::min(rest.find(';'), rest.size());
        const int64_t piece = wholeNumber(rest.substr(0, end)).value_or(-1);
        rest.remove_prefix(std::min(end + 1, rest.size()));
        if (place > 0)
            call.account.set(Goods::wornClothes, character * clothesPlaces + place,
                             call.owns(Goods::clothes, piece) ? piece + 1 : 0);
    }
    return "1";
}

std::string saveQuickSlots(Call& call, int64_t, const std::string& code) {
    constexpr size_t slots = 11;
    try {
        if (fromBase64(code).size() != slots * 2) return "0";
    } catch (const std::invalid_argument&) {
        return "0";
    }
    call.account.setQuickSlots(code);
    return "1";
}

std::string selectCharacter(Call& call, int64_t character, int64_t look) {
    constexpr int64_t offered = 3;    // characters offered to new players
    if (call.account.get(Entry::character) == undecided && character < offered &&
        call.catalogue.has(Goods::characters, character))
        call.account.set(Goods::characters, character, forEver);
    if (call.owns(Goods::characters, character)) {
        const Json& looks = call.catalogue["characters"][static_cast<size_t>(character)];
        const bool isOwned = look == 0 || (look > 0 && static_cast<size_t>(look) < looks.size() &&
                                           call.owns(Goods::looks, looks[static_cast<size_t>(look)].as<int64_t>()));
        call.account.set(Entry::character, character);
        if (isOwned) {
            call.account.set(Goods::chosenLooks, character, look);
            call.account.set(Goods::wornClothes, character * clothesPlaces, 0);    // the appearance has its own skin
        }
    }
    return "1" + std::to_string(std::max<int64_t>(call.account.get(Entry::character), 0));
}

std::string upgradeCharacter(Call& call, int64_t character, int64_t shownPrice) {
    const int64_t level = call.account.get(Goods::levels, character);
    const Json& prices = call.catalogue["characterPrices"];
    const bool isReached = call.owns(Goods::characters, character) && static_cast<size_t>(level) < prices.size() &&
                           call.account.get(Goods::experience, character) >= call.catalogue.experienceOf(level + 1);
    const int64_t price = isReached ? prices[static_cast<size_t>(level)].as<int64_t>() : 0;
    const bool isShown = shownPrice == 0 || price <= shownPrice;
    if (!isReached || !isShown || !call.account.pay(price)) return "0";
    call.account.add(Goods::levels, character, 1);
    return "1" + Json::object({{"price", price}}).write();
}

void learn(Call& call, int64_t experience) {
    Account& account = call.account;
    account.add(Goods::experience, std::max<int64_t>(account.get(Entry::character), 0), experience);
    account.set(Entry::experience, account.get(Entry::experience) + experience);
    account.set(Entry::level,
                std::max<int64_t>(account.get(Entry::level), call.catalogue.levelOf(account.get(Entry::experience))));
}

namespace {

// Books a round's result up to the best possible one: 300 points, each worth 0.8 coins and 1.5 of experience, which an
// offer can double.
void bookRound(Call& call) {
    struct Bound {
        const char* field;
        int64_t aRound, aDay;
    };
    auto bounded = [&](const Bound& bound) {
        const int64_t value = std::clamp<int64_t>(call.sent.number(bound.field), 0, bound.aRound);
        return value > 0 && call.account.claim(bound.field, value, bound.aDay, call.time) ? value : 0;
    };
    Account& account = call.account;
    const int64_t fragsBefore = account.get(Entry::frags), deathsBefore = account.get(Entry::deaths);
    learn(call, bounded({"deltaexp", 900, 45'000}));
    account.set(Entry::frags,
                account.get(Entry::frags) + bounded({"deltafrags", 60, 5000}) + bounded({"deltakills", 60, 5000}));
    account.set(Entry::deaths, account.get(Entry::deaths) + bounded({"dead", 60, 5000}));
    account.earn(bounded({"deltamoney", 240, 20'000}));
    addToClan(account, account.get(Entry::frags) - fragsBefore, account.get(Entry::deaths) - deathsBefore, call.time);

    constexpr int64_t mostGloryARound = 20, mostGloryADay = 1500;
    const std::string_view hide = call.sent.text("hide");    // "1;" followed by the change of glory
    int64_t glory = wholeNumber(hide.substr(std::min(hide.find(';') + 1, hide.size()))).value_or(0);
    glory = std::clamp(glory, -mostGloryARound, mostGloryARound);
    if (glory < 0 || account.claim("glory", glory, mostGloryADay, call.time))
        account.set(Entry::glory, std::max<int64_t>(account.get(Entry::glory) + glory, 0));
}

}

// Books the result of a round that the game reports.
std::string endRound(Call& call) {
    constexpr int64_t most = 1'000'000;
    const int64_t frags = call.sent.number("deltafrags"), infected = call.sent.number("deltakills");
    const bool isSane = std::clamp(frags, -most, most) == frags && std::clamp(infected, -most, most) == infected;
    if (!isSane || call.sent.text("crc") != protocol::roundCheck(static_cast<int>(frags + infected))) return "1";

    constexpr int64_t shortest = 30, saved = 5;    // seconds of the shortest round; rounds that can wait to be reported
    if (PlayTime(call.account, "round", shortest, saved * shortest, call.time).take(shortest)) bookRound(call);

    Account& account = call.account;
    constexpr int64_t tutorial = 11;
    if (call.sent.number("game") == tutorial && !hasChosenBefore(call)) account.set(Entry::character, undecided);

    std::string answer = "0^0";
    for (Entry entry : {Entry::glory, Entry::frags, Entry::money, Entry::level})
        answer += "^" + std::to_string(account.get(entry));
    return answer;
}
}
