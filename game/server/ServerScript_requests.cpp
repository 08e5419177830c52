#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "game/core/AuxFunc.h"
#include "game/core/DataUtils.h"
#include "game/core/Tess.h"
#include "game/core/TryConvert.h"
#include "game/platform/IPlatform.h"
#include "game/progress/ownedUpgrades.h"
#include "game/server/GameParamsScript.h"
#include "game/server/InventoryScript.h"
#include "game/server/ServerScript.h"
#include "game/server/playerRecord.h"

// Requests that do more than ask.
namespace tess {

void ServerScript::LoadPlayersParams(const Ref<Object>& go, Name method) {
    const IPlatform& platform = *Tess::SN;
    protocol::Fields fields{{"v", std::string(protocol::version)},
                            {"b", std::to_string(protocol::build)},
                            {"uid", platform.playerUID},
                            {"pt", "Linux"},
                            {"sn", platform.platformName()},
                            {"sex", std::to_string(platform.sex)},
                            {"age", std::to_string(platform.age)},
                            {"session_key", platform.sessionKey},
                            {"secret", platform.secret}};
    if (!platform.refSite.empty()) fields.emplace_back("ref", platform.refSite);
    Request(requests::login.named(std::move(fields)), [go, method](const std::string& reply) {
        if (go) go->sendRequired(method, Bytes(reply.begin(), reply.end()));
    });
}

// Items and money

void ServerScript::BuyItem(int numItem, int itemsCount, ServerCallback done) {
    SendStatCount("BuyItem" + std::to_string(numItem), itemsCount);
    Request(requests::buyItem(numItem, itemsCount), std::move(done));
}

void ServerScript::giveItem(FastInventar item, int count, AsyncCallback done) {
    Request(requests::takeGift(item.ToString() + ";" + std::to_string(count)), [=](const std::string& answer) {
        if (answer != "1") return;
        Tess::IS->GiveItem(item, count);
        if (done) done();
    });
}

void ServerScript::giveGold(int gold) {
    Request(requests::takeGold(gold), [gold](const std::string& answer) {
        if (answer == "1") Tess::GPS->playerMoney += gold;
    });
}

void ServerScript::UseItem(int numItem) {
    Request(requests::useItem(numItem), [](const std::string& answer) {
        if (answer == "cannotUseItem") logError("Error: cannotUseItem");
    });
}

void ServerScript::TakeItem(int numItem, int itemCountNow, ServerCallback done) {
    ServerRequest request = requests::takeItem(numItem);
    request.proof = std::to_string(itemCountNow);
    Request(std::move(request), std::move(done));
}

void ServerScript::GetPlayerMoney(ServerCallback done) {
    logInfo("ServerScript _GetPlayerMoney");
    Request(requests::tellMoney(), [this, done = std::move(done)](const std::string& answer) {
        Tess::SendSceneMessage("EventUpdatePlayerMoney");
        if (done) done(answer);
        waitingForAnswer = false;
    });
}

void ServerScript::SaveFastInventory(const List<FastInventar>& slots) {
    Request(requests::saveQuickSlots(0, writeQuickInventory(slots)),
            [](const std::string& answer) { logInfo("SaveFastInventoryBC " + answer); });
}

// Weapons

void ServerScript::BuyWeapon(int weapon, int tariff, ServerCallback done) {
    SendStat("BuyWeapon" + std::to_string(weapon));
    Request(requests::buyWeapon(weapon, tariff), std::move(done));
}

void ServerScript::UpgradeWeapon(int weapon, int quality, ServerCallback done) {
    Request(requests::upgradeWeapon(weapon, quality), [done = std::move(done)](const std::string& text) {
        const Json answer = Json::parse(text);
        if (answer.has("error")) return Tess::SendSceneMessage("PurchaseRefused");
        Tess::GPS->playerMoney = TryConvert::ToInt(answer["money"][1].text());
        WeaponUpgrade::Parse(answer["wp"]);
        if (done) done(text);
    });
}

void ServerScript::BuyWeaponSkin(int weapon, int skin, AsyncCallback done) {
    Request(requests::buyWeaponSkin(weapon, skin), [=](const std::string& text) {
        const Json answer = Json::parse(text);
        if (answer.has("error")) return Tess::SendSceneMessage("PurchaseRefused");
        Tess::GPS->weaponsSkin[skin] = 1;
        Tess::GPS->playerMoney = answer["money"].as<int>();
        if (done) done();
    });
}

void ServerScript::UseWeaponSkin(int weapon, int skin, ServerCallback done) {
    Tess::GPS->weaponsCurrentSkin[weapon] = std::max(skin, -1);
    Request(requests::chooseWeaponSkin(weapon, skin), std::move(done));
}

// The player

void ServerScript::SaveNewName(int, const std::string& newName) {
    Request(requests::rename(newName), [](const std::string& answer) {
        List<std::string_view> pieces = StringExtensions::Pieces(answer, ';');
        if (pieces[0] == "1" && pieces.size() > 1) Tess::GPS->playerName = pieces[1];
        Tess::SendSceneMessage("UpdateName", answer);
    });
}

void ServerScript::BuySkin(int numSkin, ServerCallback done) {
    SendStat("BuySkin" + std::to_string(numSkin));
    Tess::IS->chosenSkin = numSkin;    // the answer selects it
    Request(requests::buySkin(numSkin), std::move(done));
}

void ServerScript::SetSkin(int numSkin) {
    Request(requests::chooseSkin(numSkin), [numSkin](const std::string&) {
        Tess::IS->wearSkin(numSkin);
        Tess::SendSceneMessage("UpdateChar");
    });
}

void ServerScript::BuyClothes(int numClothes, ServerCallback done) {
    SendStat("BuyClothes" + std::to_string(numClothes));
    Request(requests::buyClothes(numClothes), std::move(done));
}

void ServerScript::SetClothes(int character, const List<int>& clothes) {
    Request(requests::chooseClothes(character, DataUtils::Join(clothes, ';')), [=](const std::string& answer) {
        logInfo(answer);
        List<int>& worn = Tess::GPS->playerClothes;
        std::copy_n(clothes.begin(), std::min(clothes.size(), worn.size()), worn.begin());
        Tess::SendSceneMessage("UpdateChar");
    });
}

// Before the sign-in there is nobody to tell, and no address.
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
