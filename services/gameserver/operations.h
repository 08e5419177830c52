#pragma once

#include "services/gameserver/Account.h"
#include "services/gameserver/parameters.h"
#include "services/gameserver/payments.h"
#include "services/gameserver/requests.h"

#include <functional>

namespace tess {

// An order to the relay to remove a player from his room, or from the service.
struct Dismissal {
    int64_t account;
    bool fromRoomOnly;
};

// A room in which the player is, or was until a short time ago, as the relay has seen it.
struct Meeting {
    std::string room;    // the name begins with the game type
    struct Stay {
        int64_t account, seconds;
        int64_t gone = 0;    // seconds since the player left; 0 while he is there
    };
    std::vector<Stay> stays;    // of all players in the room
};
using MeetingsOf = std::function<std::vector<Meeting>(int64_t account)>;

// True also for a thing that the player has as a part of others. A look brings its skin. It needn't be bought by a player who has
// its skin, and its headwear from another look.
bool owns(const Account& account, const Catalogue& catalogue, Goods kind, int64_t number);

// A request of a signed-in player. It has its own transaction.
struct Call {
    Account& account;
    const Parameters& sent;
    const Catalogue& catalogue;
    int64_t time;    // Unix seconds
    const std::string& signingKey;
    PaymentService* payments = nullptr;    // null when payments aren't possible
    std::vector<Dismissal>& dismissals;    // carried out by the relay after the transaction
    const MeetingsOf& meetings;            // empty without a relay

    // The answer to a purchase: the balance, then `fields`. A refused purchase changes nothing in the game.
    std::string purchase(bool done, std::vector<std::string> fields) const;
    // All goods of this kind that the player has, in the form of the answers to purchases.
    std::string all(Goods kind) const { return joined(account.all(kind, catalogue.count(kind))); }
    int64_t price(Goods kind, int64_t number) const;       // with the current offers
    bool hasLevelFor(Goods kind, int64_t number) const;    // true also when the player has paid to open the thing
    bool owns(Goods kind, int64_t number) const { return tess::owns(account, catalogue, kind, number); }
};

// The answer to one kind of request. `run` gets the call and the values of all fields, or only the call.
struct Operation {
    template<class... Field, class Run>
    Operation(const RequestKind<Field...>& request, Run run) : number(request.number), method(request.method) {
        if constexpr (std::is_invocable_v<Run, Call&>) {
            this->run = run;
        } else {
            fields = request.names();
            this->run = [=](Call& call) {
                auto answer = [&](const Field&... field) { return run(call, Field::read(call.sent, field.name)...); };
                return std::apply(answer, request.fields);
            };
        }
    }

    int64_t number;
    HttpMethod method;
    std::vector<std::string> fields;
    std::function<std::string(Call& call)> run;    // returns the text that the game reads
};

// Null for an unknown number. Requests with the same number differ in their fields.
const Operation* findOperation(int64_t number, HttpMethod method, const Parameters& sent);

// Gives things such as "i17;1", a code and a count. Weapons are given for good. Money is "$500;500" or "$;500".
void give(Account& account, const Catalogue& catalogue, std::string_view things);

void givePack(Account& account, const Catalogue& catalogue, int64_t id);
void extendVip(Account& account, int64_t tariff, int64_t time);    // tariff: a day, a week, a month

// payments.cpp
std::string tellStore(Call& call);
std::string buyInStore(Call& call, const std::string& product);
std::string tellPayments(Call& call);
std::string finishPayment(Call& call, const std::string& order);

// friends.cpp
std::string findFriends(Call& call, const std::string& uids);
std::string tellFriends(Call& call);
std::string tellNames(Call& call, const std::string& accounts);
std::string askFriend(Call& call, int64_t other);
std::string answerFriend(Call& call, int64_t other, int64_t relation);
std::string setViralState(Call& call, int64_t event, int64_t state);
std::string tellViralState(Call& call, int64_t event);
std::string noteSocialMission(Call& call, int64_t mission);
std::string takeSocialReward(Call& call);
std::string tellBest(Call& call, const std::string& ranking);
void banAccount(Account& account);    // without dismissing the player from his room
std::string ban(Call& call, const std::string& user);
std::string tellBan(Call& call, const std::string& user, int64_t);
std::string kick(Call& call, const std::string& user);

// tasks.cpp
std::vector<Json> tasksOf(const Account& account, const Catalogue& catalogue, int64_t time);    // as in the login reply
std::string finishTask(Call& call, int64_t score, int64_t task);                                // for tasks to buy things
std::string claimTask(Call& call, int64_t task, int64_t score, const std::string& counts);      // for tasks of the story
std::string tellTask(Call& call, int64_t task, int64_t score, const std::string& counts);

// clans.cpp
std::optional<Json> clanOf(const Account& account);    // as in the login reply
void passClanOn(const Account& owner);                 // after a ban; nothing for players who own no clan
// A clan that has left a war before its end tells no result. The result of the other clan counts when it stays undisputed.
void countAbandonedWars(Call& call);
void addToClan(const Account& account, int64_t frags, int64_t deaths, int64_t time);
std::string listClans(Call& call, int64_t days);
std::string searchClans(Call& call, const std::string& words);
std::string foundClan(Call& call, const std::string& name, const std::string& tag, const std::string& home);
std::string tellOwnClan(Call& call);
std::string decideOnMember(Call& call, int64_t other, int64_t decision);
std::string changeClan(Call& call, const std::string& name, const std::string& tag, int64_t clan, const std::string& home);
std::string applyToClan(Call& call, int64_t clan);
std::string leaveClan(Call& call, int64_t clan);
std::string deleteClan(Call& call, int64_t clan);
std::string endClanWar(Call& call, int64_t first, int64_t second, int64_t firstScore, int64_t secondScore);
std::string confirmClanWar(Call& call, int64_t first, int64_t second, int64_t firstScore, int64_t secondScore, int64_t);

// items.cpp
std::string unlock(Call& call, const std::string& thing, int64_t shownLevel);
std::string buyItem(Call& call, int64_t item, int64_t count);
std::string buyItemFor(Call& call, int64_t item, int64_t count, int64_t shownPrice);
std::string takeGift(Call& call, const std::string& thing);
std::string takeGold(Call& call, int64_t gold);
std::string useItem(Call& call, int64_t item);
std::string rentSpecial(Call& call, int64_t special, int64_t tariff);
std::string takePackGift(Call& call, int64_t item, int64_t count);
std::string tellPacks(Call& call);

// chests.cpp
std::string openChest(Call& call, const std::string& rolled, int64_t item, int64_t glory);
std::string openCase(Call& call, int64_t item);
// The day of the login bonus that the player can take, 1 to 5; 0 for none.
int64_t loginBonus(Account& account, const Catalogue& catalogue, int64_t time);
std::string takeDayGift(Call& call, int64_t day);

// cards.cpp
std::string wearCard(Call& call, const Json& wish);
std::string mergeCards(Call& call, const Json& wish);
std::string sellCards(Call& call, const Json& wish);
std::string craftCard(Call& call, const Json& wish);

// weapons.cpp
std::vector<Json::Member> upgradeLevels(const Account& account, const Catalogue& catalogue);    // {"5_0", 2}
std::string buyWeapon(Call& call, int64_t weapon, int64_t tariff);
std::string buyWeaponFor(Call& call, int64_t weapon, int64_t tariff, int64_t shownPrice);
std::string buyAmmunition(Call& call, int64_t kind, int64_t step);
std::string upgradeWeapon(Call& call, int64_t weapon, int64_t kind);
std::string upgradeWeaponFrom(Call& call, int64_t weapon, int64_t kind, int64_t step);
std::string buyWeaponSkin(Call& call, int64_t weapon, int64_t skin);
std::string chooseWeaponSkin(Call& call, int64_t weapon, int64_t skin);

// missions.cpp
Json missionsOf(const Account& account, const Catalogue& catalogue);    // as in the login reply
std::string endMission(Call& call, int64_t score, int64_t mission);

// player.cpp
std::string rename(Call& call, const std::string& name);
std::string notePresence(Call& call);
std::string tellMoney(Call& call);
std::string buyVip(Call& call, int64_t tariff);
std::string tellVip(Call& call);
std::string raiseParameter(Call& call, int64_t parameter);
std::string raiseParameterEarly(Call& call, int64_t parameter);
std::string raiseParameterFrom(Call& call, int64_t parameter, int64_t step);
std::string raiseParameterEarlyFrom(Call& call, int64_t parameter, int64_t step);
std::string buySkin(Call& call, int64_t skin);
std::string chooseSkin(Call& call, int64_t skin);
std::string buyClothes(Call& call, int64_t clothes);
std::string chooseClothes(Call& call, int64_t character, const std::string& clothes);
std::string saveQuickSlots(Call& call, int64_t type, const std::string& slots);
std::string selectCharacter(Call& call, int64_t character, int64_t look);
std::string upgradeCharacter(Call& call, int64_t character, int64_t shownPrice);
std::string endRound(Call& call);
void learn(Call& call, int64_t experience);    // adds experience to the account and to the character that was played

}
