/*
 * Sends requests to the game server and books their answers in the profile, Tess::GPS, and the
 * inventory, Tess::IS. A method builds its request with a function from `requests` and passes it
 * to Request(), or to ask() for the day gift, often with a callback. The callback is bound to a
 * component and runs only if that still exists. Where the scene has to follow a change, the
 * callback sends it a message after the booking. UseWeaponSkin() is the one method that changes
 * the profile before the answer has come.
 */
#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "game/core/AuxFunc.h"
#include "game/core/DataUtils.h"
#include "game/core/Tess.h"
#include "game/server/GameParamsScript.h"
#include "game/server/InventoryScript.h"
#include "game/server/ServerScript.h"
#include "game/server/login.h"
#include "game/server/playerRecord.h"
#include "game/server/purchases.h"
#include "game/server/wardrobe.h"

// Requests that also change the client's state. Purchases are in purchases.cpp.
namespace tess {

// Returns at once. signIn() takes its arguments by value, because the routine goes on after the
// caller's references may have ended.
void ServerScript::LoadPlayersParams(const Ref<Object>& go, Name method) { startRoutine(signIn(go, method)); }

// The answer contains what the repeated reports have earned.
Routine ServerScript::signIn(Ref<Object> go, Name method) {
    co_await repeatReports();
    Request(loginRequest(), {*this, [go, method](const std::string& reply) {
                                 // The object may have disappeared during the wait, hence the
                                 // test. The answer is binary, so its bytes are passed on
                                 // unchanged.
                                 if (go) go->sendRequired(method, Bytes(reply.begin(), reply.end()));
                             }});
}

// Items and money

void ServerScript::giveItem(FastInventar item, int count, Reply<> done) {
    // Item and count travel as one text, joined by a semicolon. The gift is booked and `done`
    // called only after the answer "1"; after any other answer `done` isn't called at all.
    Request(requests::takeGift(item.ToString() + ";" + std::to_string(count)), {*this, [=](const std::string& answer) {
                                                                                    if (answer != "1") return;
                                                                                    Tess::IS->GiveItem(item, count);
                                                                                    done();
                                                                                }});
}

void ServerScript::giveGold(int gold) {
    // The amount is added when the answer comes, not written as a total fixed at the request, so
    // money booked in the meantime is kept.
    Request(requests::takeGold(gold), {*this, [gold](const std::string& answer) {
                                           if (answer == "1") Tess::GPS->playerMoney += gold;
                                       }});
}

void ServerScript::takeDayGift(const FastInventarCnt& gift, int day, Reply<bool> done) {
    // As a wish, a second request for the same day is ignored while the first one waits. For day 5
    // the wish is named "gift 5.0".
    ask({wishFor("gift", day), [day] { return requests::takeDayGift(day); }},
        {*this, [=](const std::string& answer) {
             // Any answer but "1" means that nothing is booked. The day is still cleared and
             // `done` gets false, so the caller hears of the refusal too.
             const bool isNew = answer == "1";
             if (isNew && gift.fi.is(InventarType::money)) Tess::GPS->playerMoney += gift.cnt;
             if (isNew && gift.fi.is(InventarType::items)) Tess::IS->GiveItem(gift.fi, gift.cnt);
             // A profile that was loaded again meanwhile has announced the same gift once more.
             if (Tess::GPS->bonusDay == day) Tess::GPS->bonusDay = 0;
             Tess::SendSceneMessage("ItemsCubesUpdate");
             done(isNew);
         }});
}

void ServerScript::UseItem(int numItem) {
    // The client's stock isn't changed here; the answer is examined only to log a refusal.
    Request(requests::useItem(numItem), {*this, [](const std::string& answer) {
                                             if (answer == "cannotUseItem") logError("Error: cannotUseItem");
                                         }});
}

void ServerScript::TakeItem(int numItem, int itemCountNow, ServerReply done) {
    ServerRequest request = requests::takeItem(numItem);
    // The present count goes into `proof`, apart from what takeItem() writes. The answer reaches
    // `done` without being examined here.
    request.proof = std::to_string(itemCountNow);
    Request(std::move(request), std::move(done));
}

void ServerScript::GetPlayerMoney(ServerReply done) {
    logInfo("ServerScript _GetPlayerMoney");
    // `done` runs before the message, so that listeners find what it has booked. This method
    // itself doesn't write playerMoney.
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

void ServerScript::UseWeaponSkin(int weapon, int skin) {
    // The profile changes without waiting for the answer. Any negative skin is stored as -1, so -5
    // becomes -1, but the request gets the number as it was passed.
    Tess::GPS->weaponsCurrentSkin[weapon] = std::max(skin, -1);
    // The reply is bound to the inventory, because that is the component it calls.
    Request(requests::chooseWeaponSkin(weapon, skin),
            {*Tess::IS, [](const std::string&) { Tess::IS->UseWeaponSkinDone(); }});
}

// The player

void ServerScript::SaveNewName(int, const std::string& newName) {
    Request(requests::rename(newName), {*this, [](const std::string& answer) {
                                            List<std::string_view> pieces = StringExtensions::Pieces(answer, ';');
                                            // The answer "1;Ann" sets the name to Ann. Any other
                                            // first piece, or a missing second one, leaves the
                                            // name as it is; the message carries the whole answer
                                            // to the scene in either case.
                                            if (pieces[0] == "1" && pieces.size() > 1) Tess::GPS->playerName = pieces[1];
                                            Tess::SendSceneMessage("UpdateName", answer);
                                        }});
}

void ServerScript::SetSkin(int numSkin, ServerReply done) {
    // The skin is put on whatever the answer says. `done` comes last, when the profile is changed
    // and the scene has been told.
    Request(requests::chooseSkin(numSkin), {*this, [numSkin, done](const std::string& answer) {
                                                wearSkin(*Tess::GPS, *Tess::IS, numSkin);
                                                Tess::SendSceneMessage("UpdateChar");
                                                done(answer);
                                            }});
}

void ServerScript::SetClothes(int character, const List<int>& clothes) {
    // The places 3, 0 and 7 are sent as "3;0;7". The callback keeps its own copy of the list,
    // since the caller's may be gone when the answer comes.
    Request(requests::chooseClothes(character, DataUtils::Join(clothes, ';')),
            {*this, [clothes](const std::string& answer) {
                 logInfo(answer);
                 List<int>& worn = Tess::GPS->playerClothes;
                 // Copies only as many places as both lists have: three clothes for a profile with
                 // five places leave the last two unchanged, and surplus clothes are dropped.
                 std::copy_n(clothes.begin(), std::min(clothes.size(), worn.size()), worn.begin());
                 Tess::SendSceneMessage("UpdateChar");
             }});
}

// Before the sign-in, the address of the game server is unknown.
void ServerScript::ImHere() {
    if (!phpServer.empty()) Request(requests::notePresence());
}

// Reports a round with fixed sample values, in which the deltas are "0"; only crc is computed. No
// reply is passed, so what appears on the screen is left to the components that book the answer.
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
