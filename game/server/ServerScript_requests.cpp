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

// The requests of the shop and the profile, by their numbers.
namespace tess {

namespace {

// The answer as a message to an object, which may be gone by then.
ServerCallback to(const Ref<Object>& go, Name method) {
    return [go, method](const std::string& answer) {
        if (go) go->sendRequired(method, answer);
    };
}

protocol::Fields numbers(std::initializer_list<std::pair<const char*, int>> values) {
    protocol::Fields fields;
    for (auto [name, value] : values) fields.emplace_back(name, std::to_string(value));
    return fields;
}

}

void ServerScript::LoadPlayersParams(const Ref<Object>& go, Name method) {
    const IPlatform& platform = *Tess::SN;
    RequestData data{{"v", std::string(protocol::version)},
                     {"b", std::to_string(protocol::build)},
                     {"uid", platform.playerUID},
                     {"pt", "Linux"},
                     {"sn", platform.platformName()},
                     {"sex", std::to_string(platform.sex)},
                     {"age", std::to_string(platform.age)},
                     {"session_key", platform.sessionKey},
                     {"secret", platform.secret}};
    if (!platform.refSite.empty()) data["ref"] = platform.refSite;
    ServerCallbackBytes done = [go, method](const Bytes& reply) {
        if (go) go->sendRequired(method, reply);
    };
    Request(protocol::loginCode, std::move(data), std::move(done), true);
}

// Items and money

void ServerScript::BuyItem(int numItem, int itemsCount, const Target& go, Name method) {
    SendStatCount("BuyItem" + std::to_string(numItem), itemsCount);
    Request(6, {{"itemnum", std::to_string(numItem)}, {"itemscount", std::to_string(itemsCount)}},
            [go, method](const std::string& answer) {
                if (go) go->send(method, answer);
            });
}

void ServerScript::giveItem(FastInventar item, int count, AsyncCallback done) {
    Request(6, {{"give", item.ToString() + ";" + std::to_string(count)}}, [=](const std::string& answer) {
        if (answer != "1") return;
        Tess::IS->GiveItem(item, count);
        if (done) done();
    });
}

void ServerScript::giveGold(int gold) {
    Request(6, {{"gold", std::to_string(gold)}}, [gold](const std::string&) { Tess::GPS->playerMoney += gold; });
}

void ServerScript::UseItem(int numItem) {
    enqueue(query(17, numbers({{"numitem", numItem}}), Waiting::silent, [](const std::string& answer) {
        if (answer == "cannotUseItem") logError("Error: cannotUseItem");
    }));
}

void ServerScript::TakeItem(int numItem, int itemCountNow, const Target& go, Name method) {
    startRoutine(query(18, numbers({{"numitem", numItem}}), Waiting::silent, to(go, method), std::to_string(itemCountNow)));
}

void ServerScript::BuySpecItem(int numSpecItem, int tariff, const Target& go, Name method) {
    enqueue(query(28, numbers({{"specitemnum", numSpecItem}, {"tarif", tariff}}), Waiting::shown, to(go, method)));
}

void ServerScript::BuyCubes(int numCubes, int numDays, const Target& go, Name method) {
    startRoutine(query(5, numbers({{"cubesnum", numCubes}, {"cubestime", numDays}}), Waiting::shown, to(go, method)));
}

Routine ServerScript::_BuyVIP(int numVIP, const Target& go, Name method) {
    return query(23, numbers({{"vipnum", numVIP}}), Waiting::shown, to(go, method));
}

void ServerScript::GetPlayerMoney(const Target& go, Name method) {
    logInfo("ServerScript _GetPlayerMoney");
    startRoutine(query(8, {}, Waiting::silent, [this, tell = to(go, method)](const std::string& answer) {
        Tess::SendSceneMessage("EventUpdatePlayerMoney");
        tell(answer);
        waitingForAnswer = false;
    }));
}

void ServerScript::GoldToMoney(int numGold, const Target& go, Name method) {
    Request(11, {{"numgold", std::to_string(numGold)}}, to(go, method));
}

void ServerScript::SaveFastInventory(const List<FastInventar>& slots) {
    Request(668, {{"type", "0"}, {"data", writeQuickInventory(slots)}, {"id", std::to_string(serverId())}},
            [](const std::string& answer) { logInfo("SaveFastInventoryBC " + answer); });
}

// Weapons

void ServerScript::BuyWeapon(int numWeapon, const Target& go, Name method) {
    enqueue(query(7, numbers({{"weaponnum", numWeapon}}), Waiting::shown, to(go, method)));
}

void ServerScript::BuyWeapon(int numWeapon, int tariff, const Target& go, Name method) {
    SendStat("BuyWeapon" + std::to_string(numWeapon));
    startRoutine(query(27, numbers({{"weaponnum", numWeapon}, {"tarif", tariff}}), Waiting::shown, to(go, method)));
}

void ServerScript::BuyBullets(int typeBullets, int tariff, const Target& go, Name method) {
    startRoutine(query(14, numbers({{"typebullets", typeBullets}, {"tarif", tariff}}), Waiting::shown, to(go, method)));
}

void ServerScript::UpgradeWeapon(int weapon, int quality, JSONServerCallback done) {
    Request(700, {{"weapon", std::to_string(weapon)}, {"q", std::to_string(quality)}},
            [done = std::move(done)](const std::string& text) {
                const Json answer = Json::parse(text);
                if (answer.has("error")) return;
                Tess::GPS->playerMoney = TryConvert::ToInt(answer["money"][1].text());
                const Json& levels = answer["wp"];
                WeaponUpgrade::Parse(levels);
                if (done) done(levels);
            });
}

void ServerScript::BuyWeaponSkin(int weapon, int skin, const Target& go, Name method) {
    const int price = Tess::GPS->weaponsSkinPrice1[skin];
    auto tell = [go, method] {
        if (go) go->sendRequired(method);
    };
    Request(701, {{"weaponId", std::to_string(weapon)}, {"index", std::to_string(skin)}}, [=](const std::string& answer) {
        if (Json::parse(answer).has("error")) return;
        Tess::GPS->weaponsSkin[skin] = 1;
        Tess::GPS->playerMoney -= price;
        tell();
    });
    tell();
}

void ServerScript::UseWeaponSkin(int weapon, int skin, const Target& go, Name method) {
    Tess::GPS->weaponsCurrentSkin[weapon] = std::max(skin, -1);
    Request(702, {{"weaponId", std::to_string(weapon)}, {"index", std::to_string(skin)}}, [go, method](const std::string&) {
        if (go) go->sendRequired(method);
    });
}

// The player

void ServerScript::SaveNewName(int, const std::string& newName) {
    Request(12, {{"newname", newName}}, [](const std::string& answer) {
        List<std::string_view> pieces = StringExtensions::Pieces(answer, ';');
        if (pieces[0] == "1" && pieces.size() > 1) Tess::GPS->playerName = pieces[1];
        Tess::SendSceneMessage("UpdateName", answer);
    });
}

void ServerScript::BuySkin(int numSkin, const Target& go, Name method) {
    SendStat("BuySkin" + std::to_string(numSkin));
    Tess::IS->chosenSkin = numSkin;    // the answer selects it
    enqueue(query(10, numbers({{"skinnum", numSkin}}), Waiting::shown, to(go, method)));
}

void ServerScript::SetSkin(int numSkin) {
    enqueue(query(26, numbers({{"skinnum", numSkin}}), Waiting::shown, [numSkin](const std::string&) {
        Tess::IS->wearSkin(numSkin);
        Tess::SendSceneMessage("UpdateChar");
    }));
}

void ServerScript::BuyClothes(int numClothes, const Target& go, Name method) {
    SendStat("BuyClothes" + std::to_string(numClothes));
    startRoutine(query(30, numbers({{"clothesnum", numClothes}}), Waiting::shown, to(go, method)));
}

void ServerScript::SetClothes(const std::string& clothes) {
    enqueue(query(31, {{"clothes", clothes}}, Waiting::shown, [clothes](const std::string& answer) {
        logInfo(answer);
        List<std::string_view> pieces = StringExtensions::Pieces(clothes, ';');
        List<int>& worn = Tess::GPS->playerClothes;
        for (size_t i = 0; i < std::min(pieces.size(), worn.size()); ++i) worn[i] = DataUtils::ParseInt(pieces[i]);
        Tess::SendSceneMessage("UpdateChar");
    }));
}

void ServerScript::UpgradeParam(int numParam, const Target& go, Name method) {
    enqueue(query(9, numbers({{"paramnum", numParam}}), Waiting::shown, to(go, method)));
}

void ServerScript::UpgradeParamUnlock(int numParam, const Target& go, Name method) {
    enqueue(query(34, numbers({{"paramnum", numParam}}), Waiting::shown, to(go, method)));
}

// Before the sign-in there is nobody to tell, and no address.
void ServerScript::ImHere() {
    if (!phpServer.empty()) startRoutine(query(32, {}, Waiting::silent, {}));
}

void ServerScript::CMD_dping() {
    Request(815, {{"oldexp", "3"},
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
                  {"hide", "1;0"}});
}

}
