#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "game/core/AuxFunc.h"
#include "game/core/DataUtils.h"
#include "game/core/Tess.h"
#include "game/core/TryConvert.h"
#include "game/progress/ownedUpgrades.h"
#include "game/server/GameParamsScript.h"
#include "game/server/InventoryScript.h"
#include "game/server/ServerScript.h"
#include "game/server/login.h"
#include "game/server/playerRecord.h"

// Requests that also change the client's state.
namespace tess {

void ServerScript::LoadPlayersParams(const Ref<Object>& go, Name method) {
    Request(loginRequest(), {*this, [go, method](const std::string& reply) {
                                 if (go) go->sendRequired(method, Bytes(reply.begin(), reply.end()));
                             }});
}

// When the purchase no longer fits or the server refuses it, the player sees a message and the profile is loaded again.
void ServerScript::buy(std::string thing, ServerRequest request, std::function<bool()> fits, Book book, ServerReply done) {
    auto write = [=] { return fits() ? std::optional(request) : std::nullopt; };
    ask({std::move(thing), write}, {*this, [book, done = std::move(done)](const std::string& answer) {
                                        if (answer.empty())
                                            Tess::SendSceneMessage("PurchaseRefused");
                                        else
                                            (*Tess::IS.*book)(answer);
                                        done(answer);
                                    }});
}

namespace {

std::function<bool()> canPay(int price) {
    return [price] { return Tess::GPS->playerMoney >= price; };
}

}

// Items and money

void ServerScript::BuyItem(int numItem, int itemsCount, int price) {
    SendStatCount("BuyItem" + std::to_string(numItem), itemsCount);
    const int all = price * itemsCount;
    buy(wishFor("item", numItem), requests::buyItemFor(numItem, itemsCount, all), canPay(all),
        &InventoryScript::BuyItemDone);
}

void ServerScript::BuySpecItem(int item, int tariff) {
    const int price = Tess::GPS->specItemsPrice1[static_cast<size_t>(item)][static_cast<size_t>(tariff)];
    buy(wishFor("rent", item), requests::rentSpecial(item, tariff), canPay(price), &InventoryScript::BuySpecItemDone);
}

void ServerScript::BuyVIP(int tariff) {
    ask({wishFor("vip", tariff), [tariff] { return requests::buyVip(tariff); }},
        {*this, [](const std::string& answer) {
             if (answer == "0") return Tess::SendSceneMessage("PurchaseRefused");
             Tess::IS->BuyVIPDone();
         }});
}

void ServerScript::giveItem(FastInventar item, int count, Reply<> done) {
    Request(requests::takeGift(item.ToString() + ";" + std::to_string(count)), {*this, [=](const std::string& answer) {
                                                                                    if (answer != "1") return;
                                                                                    Tess::IS->GiveItem(item, count);
                                                                                    done();
                                                                                }});
}

void ServerScript::giveGold(int gold) {
    Request(requests::takeGold(gold), {*this, [gold](const std::string& answer) {
                                           if (answer == "1") Tess::GPS->playerMoney += gold;
                                       }});
}

void ServerScript::takeDayGift(const FastInventarCnt& gift, int day, Reply<bool> done) {
    ask({wishFor("gift", day), [day] { return requests::takeDayGift(day); }},
        {*this, [=](const std::string& answer) {
             const bool isNew = answer == "1";
             if (isNew && gift.fi.is(InventarType::money)) Tess::GPS->playerMoney += gift.cnt;
             if (isNew && gift.fi.is(InventarType::items)) Tess::IS->GiveItem(gift.fi, gift.cnt);
             Tess::SendSceneMessage("ItemsCubesUpdate");
             done(isNew);
         }});
}

void ServerScript::UseItem(int numItem) {
    Request(requests::useItem(numItem), {*this, [](const std::string& answer) {
                                             if (answer == "cannotUseItem") logError("Error: cannotUseItem");
                                         }});
}

void ServerScript::TakeItem(int numItem, int itemCountNow, ServerReply done) {
    ServerRequest request = requests::takeItem(numItem);
    request.proof = std::to_string(itemCountNow);
    Request(std::move(request), std::move(done));
}

void ServerScript::GetPlayerMoney(ServerReply done) {
    logInfo("ServerScript _GetPlayerMoney");
    Request(requests::tellMoney(), {*this, [done = std::move(done)](const std::string& answer) {
                                        done(answer);
                                        Tess::SendSceneMessage("EventUpdatePlayerMoney");
                                    }});
}

void ServerScript::SaveFastInventory(const List<FastInventar>& slots) {
    Request(requests::saveQuickSlots(0, writeQuickInventory(slots)),
            {*this, [](const std::string& answer) { logInfo("SaveFastInventoryBC " + answer); }});
}

// Weapons

void ServerScript::BuyWeapon(int weapon, int tariff, int price) {
    SendStat("BuyWeapon" + std::to_string(weapon));
    auto fits = [=] { return !Tess::GPS->hasWeapon(weapon) && canPay(price)(); };
    buy(wishFor("weapon", weapon), requests::buyWeaponFor(weapon, tariff, price), fits, &InventoryScript::BuyWeaponDone);
}

void ServerScript::BuyBullets(int type, int step, int price, ServerReply done) {
    buy(wishFor("ammunition", type), requests::buyAmmunition(type, step), canPay(price), &InventoryScript::BuyBulletsDone,
        std::move(done));
}

void ServerScript::UpgradeWeapon(int weapon, int quality, int step, int price, ServerReply done) {
    auto write = [=] {
        return canPay(price)() ? std::optional(requests::upgradeWeaponFrom(weapon, quality, step)) : std::nullopt;
    };
    ask({wishFor("upgrade", weapon, quality), write}, {*this, [done = std::move(done)](const std::string& text) {
                                                           const Json answer = text.empty() ? Json() : Json::parse(text);
                                                           if (!answer.isNull() && answer.has("money")) {
                                                               Tess::GPS->playerMoney =
                                                                   TryConvert::ToInt(answer["money"][1].text());
                                                               WeaponUpgrade::Parse(answer["wp"]);
                                                               Tess::SendSceneMessage("WeaponUpgradeEvent");
                                                           }
                                                           if (answer.isNull() || answer.has("error"))
                                                               return Tess::SendSceneMessage("PurchaseRefused");
                                                           done(text);
                                                       }});
}

void ServerScript::BuyWeaponSkin(int weapon, int skin) {
    const int price = Tess::GPS->weaponsSkinPrice1[static_cast<size_t>(skin)];
    auto write = [=] { return canPay(price)() ? std::optional(requests::buyWeaponSkin(weapon, skin)) : std::nullopt; };
    ask({wishFor("paint", skin), write}, {*this, [skin](const std::string& text) {
                                              const Json answer = text.empty() ? Json() : Json::parse(text);
                                              if (answer.isNull() || answer.has("error"))
                                                  return Tess::SendSceneMessage("PurchaseRefused");
                                              Tess::GPS->weaponsSkin[skin] = 1;
                                              Tess::GPS->playerMoney = answer["money"].as<int>();
                                              Tess::SendSceneMessage("WeaponsUpdate");
                                          }});
}

void ServerScript::UseWeaponSkin(int weapon, int skin) {
    Tess::GPS->weaponsCurrentSkin[weapon] = std::max(skin, -1);
    Request(requests::chooseWeaponSkin(weapon, skin),
            {*Tess::IS, [](const std::string&) { Tess::IS->UseWeaponSkinDone(); }});
}

// The player

void ServerScript::SaveNewName(int, const std::string& newName) {
    Request(requests::rename(newName), {*this, [](const std::string& answer) {
                                            List<std::string_view> pieces = StringExtensions::Pieces(answer, ';');
                                            if (pieces[0] == "1" && pieces.size() > 1) Tess::GPS->playerName = pieces[1];
                                            Tess::SendSceneMessage("UpdateName", answer);
                                        }});
}

void ServerScript::BuySkin(int numSkin) {
    SendStat("BuySkin" + std::to_string(numSkin));
    Tess::IS->chosenSkin = numSkin;    // BuySkinDone() selects this skin
    buy(wishFor("skin", numSkin), requests::buySkin(numSkin), canPay(Tess::GPS->skinPrice[static_cast<size_t>(numSkin)]),
        &InventoryScript::BuySkinDone);
}

void ServerScript::SetSkin(int numSkin) {
    Request(requests::chooseSkin(numSkin), {*this, [numSkin](const std::string&) {
                                                Tess::IS->wearSkin(numSkin);
                                                Tess::SendSceneMessage("UpdateChar");
                                            }});
}

void ServerScript::BuyClothes(int numClothes) {
    SendStat("BuyClothes" + std::to_string(numClothes));
    buy(wishFor("clothes", numClothes), requests::buyClothes(numClothes),
        canPay(Tess::GPS->clothesPrice[static_cast<size_t>(numClothes)]), &InventoryScript::BuyClothesDone);
}

void ServerScript::UpgradeParam(int parameter, int step, int price, ServerReply done) {
    buy(wishFor("parameter", parameter), requests::raiseParameterFrom(parameter, step), canPay(price),
        &InventoryScript::UpgradeParamDone, std::move(done));
}

void ServerScript::UpgradeParamUnlock(int parameter, int step, int price, ServerReply done) {
    buy(wishFor("parameter", parameter), requests::raiseParameterEarlyFrom(parameter, step), canPay(price),
        &InventoryScript::UpgradeParamDone, std::move(done));
}

void ServerScript::SetClothes(int character, const List<int>& clothes) {
    Request(requests::chooseClothes(character, DataUtils::Join(clothes, ';')),
            {*this, [clothes](const std::string& answer) {
                 logInfo(answer);
                 List<int>& worn = Tess::GPS->playerClothes;
                 std::copy_n(clothes.begin(), std::min(clothes.size(), worn.size()), worn.begin());
                 Tess::SendSceneMessage("UpdateChar");
             }});
}

// Before the sign-in, the address of the game server is unknown.
void ServerScript::ImHere() {
    if (!phpServer.empty()) Request(requests::notePresence());
}

void ServerScript::CMD_dping() {
    Request(requests::endRound.named({{"oldexp", "3"},
                                      {"deltaexp", "0"},
                                      {"oldfrags", "634"},
                                      {"deltafrags", "0"},
                                      {"deltakills", "0"},
                                      {"game", "10"},
                                      {"mission", "0"},
                                      {"crc", protocol::roundCheck(0)},
                                      {"oldmoney", "99348"},
                                      {"deltamoney", "0"},
                                      {"oldlevel", "0"},
                                      {"newlevel", "0"},
                                      {"dead", "0"},
                                      {"win", "0"},
                                      {"bonuses", ""},
                                      {"timestamp", "1555504835"},
                                      {"hide", "1;0"}}));
}

}
