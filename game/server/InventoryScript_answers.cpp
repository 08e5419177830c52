#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "game/core/AuxFunc.h"
#include "game/core/ClientRoot.h"
#include "game/core/DataUtils.h"
#include "game/core/Tess.h"
#include "game/server/GameParamsScript.h"
#include "game/server/InventoryScript.h"
#include "game/server/ServerScript.h"
#include "game/server/ServerTime.h"
#include "game/server/signedAnswer.h"

// The server's answers to purchases: the new balance, and all that the player owns of the kind that was bought.
namespace tess {

namespace {

constexpr int64_t forEver = 1, longEnough = 10'000'000;    // seconds

std::optional<SignedAnswer> proven(const std::string& text) {
    auto answer = readSignedAnswer(text, Tess::GPS->playerId, Tess::SS->phpSecret);
    if (answer && answer->isRefused()) Tess::SendSceneMessage("PurchaseRefused");
    return answer;
}

template<class Number>
void take(const List<int64_t>& from, List<Number>& into, size_t most = SIZE_MAX) {
    for (size_t i = 0; i < std::min({from.size(), into.size(), most}); ++i) into[i] = static_cast<Number>(from[i]);
}

template<class Number>
void takeEnds(const List<int64_t>& ends, const ServerTime& now, List<Number>& into) {
    for (size_t i = 0; i < std::min(ends.size(), into.size()); ++i)
        into[i] = static_cast<Number>(now.onGameClock(ends[i] == forEver ? now.unix + longEnough : ends[i]));
}

void takeParameters(const List<int64_t>& levels) {
    GameParamsScript& profile = *Tess::GPS;
    int* const into[] = {&profile.playerHealth, &profile.playerArmor, &profile.playerSpeed, &profile.playerDefend};
    for (size_t i = 0; i < std::min(levels.size(), std::size(into)); ++i) *into[i] = static_cast<int>(levels[i]);
}

}

ServerTime InventoryScript::takeMoneyAndTime(const SignedAnswer& answer) {
    Tess::GPS->playerMoney = answer.money();
    Tess::SS->serverTime = static_cast<double>(answer.time);
    Tess::SS->serverLocalTime = realTime();
    return {answer.time, gameTime()};
}

void InventoryScript::BuyItemDone(const std::string& text) {
    auto answer = proven(text);
    if (!answer || answer->isRefused()) return;
    take(answer->list(4), Tess::GPS->inventarItems, Tess::GPS->inventarItemsLength);
    takeMoneyAndTime(*answer);
    Tess::SendSceneMessage("ItemsCubesUpdate");
}

void InventoryScript::takeWeapons(const List<int64_t>& ends, const ServerTime& now) {
    List<int64_t>& weapons = Tess::GPS->inventarWeapons;
    const List<int64_t> before = weapons;
    takeEnds(ends, now, weapons);
    for (size_t weapon = 0; weapon < weapons.size(); ++weapon) {
        if (before[weapon] <= 0 && weapons[weapon] > 0) carryNewWeapon(static_cast<int>(weapon));
    }
}

void InventoryScript::BuyWeaponDone(const std::string& text) {
    auto answer = proven(text);
    if (!answer) return;
    const List<int64_t> ends = answer->list(4);
    takeWeapons(ends, takeMoneyAndTime(*answer));
    const List<int64_t>& weapons = Tess::GPS->inventarWeapons;
    const int selected = selectedInventarItem.Num;
    const bool isWeapon = selected >= 0 && static_cast<size_t>(selected) < weapons.size();
    if (isWeapon && weapons[selected] > static_cast<int64_t>(gameTime())) chosenInventarItem.Num = selected;
    Tess::SendSceneMessage("WeaponsUpdate");
}

void InventoryScript::BuySpecItemDone(const std::string& text) {
    auto answer = proven(text);
    if (!answer) return;
    const List<int64_t> ends = answer->list(4);
    takeEnds(ends, takeMoneyAndTime(*answer), Tess::GPS->inventarSpecItems);
    Tess::SendSceneMessage("ItemsCubesUpdate");
}

void InventoryScript::BuySkinDone(const std::string& text) {
    auto answer = proven(text);
    if (!answer) return;
    GameParamsScript& profile = *Tess::GPS;
    take(answer->list(4), profile.playerSkins);
    dressCharacters();    // the clothes that came with the new skin
    takeMoneyAndTime(*answer);
    const bool isOwned =
        chosenSkin >= 0 && static_cast<size_t>(chosenSkin) < profile.playerSkins.size() && profile.playerSkins[chosenSkin];
    const int wearer = isOwned ? skins[static_cast<size_t>(chosenSkin)]->forCharacter : -1;
    if (isOwned &&
        (wearer < 0 ? chosenSkin : wearer) == profile.playerCharacter) {    // otherwise the selected character would change
        wearSkin(chosenSkin);
        Tess::SS->SetSkin(chosenSkin);
    }
    Tess::SendSceneMessage("UpdateChar");
}

void InventoryScript::BuyClothesDone(const std::string& text) {
    auto answer = proven(text);
    if (!answer) return;
    take(answer->list(4), Tess::GPS->playerIsClothes);
    takeMoneyAndTime(*answer);
    Tess::SendSceneMessage("UpdateChar");
}

void InventoryScript::BuyBulletsDone(const std::string& text) {
    auto answer = proven(text);
    if (!answer) return;
    take(answer->list(4), ammunitionLevels_);
    takeMoneyAndTime(*answer);
    applyAmmunition();
    Tess::SendSceneMessage("WeaponsUpdate");
}

void InventoryScript::UpgradeParamDone(const std::string& text) {
    auto answer = proven(text);
    if (!answer) return;
    takeParameters(answer->list(5));
    takeMoneyAndTime(*answer);
    Tess::SendSceneMessage("UpgradeParamRecountBonuces");
}

void InventoryScript::BuyVIPDone() { Tess::SS->Request(requests::tellVip(), {*this, &InventoryScript::onBuyVIP}); }

void InventoryScript::onBuyVIP(const std::string& text) {
    auto answer = proven(text);
    if (!answer) return;
    const int64_t end = answer->number(3);
    const ServerTime now = takeMoneyAndTime(*answer);
    Tess::GPS->vipEnd = static_cast<float>(now.game + static_cast<double>(end - now.unix));
    Tess::SendSceneMessage("EventBuyVIPDone");
}

void InventoryScript::PaymentAnswer() {
    logInfo("InventoryScript PaymentAnswer");
    Tess::SS->GetPlayerMoney(answerTo(Tess::OH->owner(), "GetPlayerMoneyDone"));
}

void InventoryScript::PackAnswer() {
    logInfo("InventoryScript PackAnswer");
    Tess::SS->Request(requests::tellPacks(), {*this, &InventoryScript::BuyPackDone});
}

void InventoryScript::BuyPackDone(const std::string& text) {
    if (text.empty()) return;
    const Json answer = Json::parse(text);
    GameParamsScript& profile = *Tess::GPS;
    auto numbers = [&](const char* key) {
        List<int64_t> list;
        for (const Json& number : answer[key]) list.push_back(DataUtils::ParseInt(number.text()));
        return list;
    };
    const List<int64_t> items = numbers("i"), owned = numbers("k"), looks = numbers("c");
    if (const Json* time = answer.find("t")) {
        Tess::SS->serverTime = DataUtils::ParseInt(time->as<std::string>());
        Tess::SS->serverLocalTime = realTime();
    }
    if (const Json* money = answer.find("m")) profile.playerMoney = money->as<int>();
    take(items, profile.inventarItems, profile.inventarItemsLength);
    take(owned, profile.playerCharacters);
    take(looks, profile.hasAppearance);
    if (answer.has("w")) takeWeapons(numbers("w"), {static_cast<int64_t>(Tess::SS->serverTime), gameTime()});
    dressCharacters();
    // Dialogs that wait for this purchase come first, then the menus redraw.
    for (const char* event : {"AnswerBuyChest", "AnswerBuyDeck", "AnswerBuyStarterPack", "ItemsCubesUpdate", "WeaponsUpdate",
                              "WasBought", "NotifyUpdate"})
        Tess::SendSceneMessage(event);
}

void InventoryScript::UseWeaponSkinDone() {
    Tess::SendSceneMessage("WeaponsUpdate");
    Tess::SendSceneMessage("NotifyUpdate");
}

void InventoryScript::GoldToMoneyDone(const std::string& answer) {
    Tess::GPS->playerMoney = DataUtils::ParseInt(StringExtensions::Pieces(answer, '^')[2]);
}

// Reads lists like those of the answers above. Each list stands under the number of its request.
void InventoryScript::takeOwned(const Json& owned) {
    GameParamsScript& profile = *Tess::GPS;
    const ServerTime now{static_cast<int64_t>(Tess::SS->serverTime), gameTime()};
    auto list = [&](const auto& purchase) {
        const Json* text = owned.find(std::to_string(purchase.number));
        return text ? readNumberList(text->text()) : List<int64_t>();
    };
    takeEnds(list(requests::buyWeapon), now, profile.inventarWeapons);
    takeEnds(list(requests::rentSpecial), now, profile.inventarSpecItems);
    take(list(requests::buySkin), profile.playerSkins);
    take(list(requests::buyClothes), profile.playerIsClothes);
    takeParameters(list(requests::raiseParameter));
    take(list(requests::buyAmmunition), ammunitionLevels_);
    applyAmmunition();
}

}
