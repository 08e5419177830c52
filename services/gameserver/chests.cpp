#include "services/gameserver/chests.h"

#include "engine/base/Random.h"
#include "services/gameserver/cards.h"
#include "services/gameserver/operations.h"

namespace tess {

namespace {

const std::string refused = "0";

const Json* find(const Call& call, int64_t item, std::string_view what) {
    return call.catalogue.has(Goods::items, item) ? call.catalogue["items"][static_cast<size_t>(item)].find(what) : nullptr;
}

// Gives the content to the player, and returns it as "money;rarity;character;card;…".
std::string hand(Call& call, const ChestContent& content) {
    call.account.earn(content.money);
    if (content.character >= 0) call.account.set(Goods::characters, content.character, forEver);
    std::vector<int64_t> answer{content.money, content.rarity, content.character};
    for (int64_t card : content.cards) {
        call.account.add(Goods::cards, card * protocol::cardLevels, 1);
        answer.push_back(card);
    }
    return joined(answer);
}

std::string open(Call& call, const Json& chest) {
    return hand(
        call, rollChest(call.catalogue, chest, [&](int64_t character) { return call.owns(Goods::characters, character); }));
}

std::string handCharacter(Call& call, int64_t character) {
    ChestContent content;
    content.character = character;
    return hand(call, content);
}

// Gives the next reward of the glory track. For money, the answer is only the amount. Characters that the player owns are
// skipped, and a missed character of an earlier step comes first.
std::string takeGloryReward(Call& call, int64_t asked) {
    const int64_t opened = call.account.get(Entry::gloryOpened);
    for (const Json& step : call.catalogue["glory"]) {
        const auto threshold = step[0].as<int64_t>();
        const std::string reward = step[1].text();
        const int64_t number = wholeNumber(std::string_view(reward).substr(1)).value();
        const bool isCharacter = reward[0] == static_cast<char>(Goods::characters);
        if (isCharacter && call.owns(Goods::characters, number)) continue;
        if (threshold <= opened) {
            if (isCharacter) return handCharacter(call, number);
            continue;
        }
        if (threshold != asked || call.account.get(Entry::glory) < threshold) return refused;
        call.account.set(Entry::gloryOpened, threshold);
        if (isCharacter) return handCharacter(call, number);
        if (reward[0] != '$') return open(call, *find(call, number, "chest"));
        call.account.earn(number);
        return std::to_string(number);
    }
    return refused;
}

// Codes of prizes in cases use two letters differently: 'k' is a character's skin, and 'c' is a piece of clothing.
std::optional<Goods> kindOf(char letter) {
    switch (letter) {
    case 'i': return Goods::items;
    case 'w': return Goods::weapons;
    case 'q': return Goods::weaponSkins;
    case 'k': return Goods::skins;
    case 'c': return Goods::clothes;
    case 's': return Goods::special;
    default: return std::nullopt;
    }
}

std::optional<int64_t> keyOf(const Call& call, int64_t box) {
    constexpr int keys = 4;    // the item type of keys
    const Json& items = call.catalogue["items"];
    for (size_t i = 0; i < items.size(); ++i) {
        if (items[i]["kind"].as<int>() == keys && items[i]["case"] == items[static_cast<size_t>(box)]["case"])
            return static_cast<int64_t>(i);
    }
    return std::nullopt;
}

}

ChestContent rollChest(const Catalogue& catalogue, const Json& chest, const std::function<bool(int64_t)>& ownsCharacter) {
    ChestContent content;
    content.rarity = chest["rarity"].as<int>();
    double drawn = randomFloat(0, 100);
    for (const Json& one : chest["characters"]) {
        const auto character = one[0].as<int64_t>();
        if (ownsCharacter(character)) continue;
        drawn -= one[1].as<double>();
        if (drawn > 0) continue;
        content.character = character;
        return content;
    }
    const Json &money = chest["money"], &odds = chest["odds"];
    if (money.size() > 0)
        content.money = money[static_cast<size_t>(randomInt(0, static_cast<int>(money.size())))].as<int64_t>();
    for (int i = 0; i < chest["cards"].as<int>(); ++i)
        content.cards.push_back(drawCard(catalogue, odds[0].as<int>(), odds[1].as<int>()));
    return content;
}

void passOwnCharacters(Account& account, const Catalogue& catalogue) {
    const int64_t opened = account.get(Entry::gloryOpened), glory = account.get(Entry::glory);
    for (const Json& step : catalogue["glory"]) {
        const auto threshold = step[0].as<int64_t>();
        const std::string reward = step[1].text();
        if (threshold <= opened) continue;
        const bool isOwn = reward[0] == static_cast<char>(Goods::characters) &&
                           account.get(Goods::characters, wholeNumber(std::string_view(reward).substr(1)).value()) > 0;
        if (!isOwn || glory < threshold) return;
        account.set(Entry::gloryOpened, threshold);
    }
}

// Opens a chest or a deck of the player, or gives a reward for glory. The server draws the content itself.
std::string openChest(Call& call, const std::string&, int64_t item, int64_t glory) {
    if (item < 0) return takeGloryReward(call, glory);
    const Json* chest = find(call, item, "chest");
    return chest && call.account.use(Goods::items, item) ? open(call, *chest) : refused;
}

// Answers {"arr": "w14;1"}. If the player already owns that thing, he also gets another case, whose code is in "box".
std::string openCase(Call& call, int64_t item) {
    const Json* prizes = find(call, item, "prizes");
    if (!prizes || prizes->size() == 0) return refused;
    const auto key = (*find(call, item, "needsKey")).as<bool>() ? keyOf(call, item) : std::nullopt;
    if (key && call.account.get(Goods::items, *key) < 1) return refused;
    if (!call.account.use(Goods::items, item)) return refused;
    if (key) call.account.use(Goods::items, *key);

    const std::string prize = (*prizes)[static_cast<size_t>(randomInt(0, static_cast<int>(prizes->size())))].text();
    const size_t middle = prize.find(';');
    const Goods kind = kindOf(prize[0]).value();
    const int64_t number = wholeNumber(std::string_view(prize).substr(1, middle - 1)).value();
    Json answer = Json::object({{"arr", prize}});
    if (kind == Goods::items) {
        call.account.add(kind, number, wholeNumber(std::string_view(prize).substr(middle + 1)).value());
    } else if (kind == Goods::special && call.account.get(kind, number) != forEver) {
        constexpr int64_t day = 86400;
        call.account.extend(kind, number, day, call.time);
    } else if (call.owns(kind, number) && call.account.get(kind, number) <= forEver) {
        const std::string instead = call.catalogue["caseForDoubles"].text();
        call.account.add(Goods::items, wholeNumber(std::string_view(instead).substr(1)).value(), 1);
        answer.set("box", instead);
    } else {
        call.account.set(kind, number, forEver);
    }
    return answer.write();
}

namespace {

std::string dayGift(const Catalogue& catalogue, int64_t day) {
    return catalogue["loginBonus"][static_cast<size_t>(day - 1)].text();
}

// Chests are given at the login, without a request, because the player can open them at any time.
bool isChest(const Catalogue& catalogue, const std::string& gift) {
    const auto item = wholeNumber(std::string_view(gift).substr(1, gift.find(';') - 1));
    return gift[0] == static_cast<char>(Goods::items) && item &&
           catalogue["items"][static_cast<size_t>(*item)].find("chest");
}

}

// Until a bonus is requested, each login of its day announces it. A bonus that wasn't requested is given on the next day.
int64_t loginBonus(Account& account, const Catalogue& catalogue, int64_t time) {
    const int64_t today = time / 86400, open = account.get(Entry::bonusOpen);
    if (account.get(Entry::bonusDay) == today) return open;
    if (open > 0 && !isChest(catalogue, dayGift(catalogue, open))) give(account, catalogue, dayGift(catalogue, open));
    const int64_t day = account.get(Entry::bonuses) % 5 + 1;
    account.set(Entry::bonusDay, today);
    account.set(Entry::bonuses, day);
    account.set(Entry::bonusOpen, day);
    if (isChest(catalogue, dayGift(catalogue, day))) give(account, catalogue, dayGift(catalogue, day));
    return day;
}

std::string takeDayGift(Call& call, int64_t day) {
    if (day < 1 || call.account.get(Entry::bonusOpen) != day) return "0";
    call.account.set(Entry::bonusOpen, 0);
    const std::string gift = dayGift(call.catalogue, day);
    if (!isChest(call.catalogue, gift)) give(call.account, call.catalogue, gift);
    return "1";
}
}
