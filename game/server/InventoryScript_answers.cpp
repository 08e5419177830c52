#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "game/core/AuxFunc.h"
#include "game/core/ClientRoot.h"
#include "game/core/DataUtils.h"
#include "game/core/Tess.h"
#include "game/progress/ownedUpgrades.h"
#include "game/server/GameParamsScript.h"
#include "game/server/InventoryScript.h"
#include "game/server/NewThings.h"
#include "game/server/ServerScript.h"
#include "game/server/purchases.h"
#include "game/server/signedAnswer.h"
#include "game/server/wardrobe.h"

// Answers to purchases: a checked answer is booked, and open pages redraw.
namespace tess {

namespace {

void takeTime(int64_t unixTime) {
    Tess::SS->serverTime = static_cast<double>(unixTime);
    Tess::SS->serverLocalTime = realTime();
}

// Books a genuine answer and returns it. Refused answers are genuine, too: they tell what the player really owns.
std::optional<SignedAnswer> booked(const std::string& text, void (*book)(PlayerProfile&, const SignedAnswer&)) {
    const auto answer = readSignedAnswer(text, Tess::GPS->playerId, Tess::SS->phpSecret);
    if (!answer) return answer;
    if (answer->isRefused()) Tess::SendSceneMessage("PurchaseRefused");
    book(*Tess::GPS, *answer);
    takeTime(answer->time);
    return answer;
}

}

void InventoryScript::BuyItemDone(const std::string& text) {
    const NewThings bought;
    const auto answer = booked(text, bookItems);
    if (!answer || answer->isRefused()) return;
    bought.carry();
    Tess::SendSceneMessage("ItemsCubesUpdate");
}

void InventoryScript::BuySpecItemDone(const std::string& text) {
    const NewThings rented;
    if (!booked(text, bookSpecials)) return;
    rented.carry();
    Tess::SendSceneMessage("ItemsCubesUpdate");
}

void InventoryScript::BuyWeaponDone(const std::string& text) {
    const NewThings bought;
    if (!booked(text, bookWeapons)) return;
    bought.carry();
    Tess::SendSceneMessage("WeaponsUpdate");
}

void InventoryScript::BuyBulletsDone(const std::string& text) {
    if (!booked(text, bookAmmunition)) return;
    WeaponUpgrade::applyAmmunition();
    Tess::SendSceneMessage("WeaponsUpdate");
}

void InventoryScript::BuySkinDone(const std::string& text) {
    if (!booked(text, bookSkins)) return;
    dressCharacters(*Tess::GPS, *this);    // the clothes that came with the new skin
    Tess::SendSceneMessage("UpdateChar");
}

void InventoryScript::BuyClothesDone(const std::string& text) {
    if (booked(text, bookClothes)) Tess::SendSceneMessage("UpdateChar");
}

void InventoryScript::UpgradeParamDone(const std::string& text) {
    if (booked(text, bookParameters)) Tess::SendSceneMessage("UpgradeParamRecountBonuces");
}

void InventoryScript::BuyVIPDone() { Tess::SS->Request(requests::tellVip(), {*this, &InventoryScript::onBuyVIP}); }

void InventoryScript::onBuyVIP(const std::string& text) {
    if (booked(text, bookVip)) Tess::SendSceneMessage("EventBuyVIPDone");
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
    const NewThings bought;
    bookPack(*Tess::GPS, answer);
    if (const Json* time = answer.find("t")) takeTime(DataUtils::ParseInt(time->text()));
    bought.carry();
    dressCharacters(*Tess::GPS, *this);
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

}
