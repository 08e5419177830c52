#pragma once

#include "engine/base/Json.h"
#include "services/gameserver/protocol.h"

#include <algorithm>
#include <stdexcept>
#include <tuple>

// All kinds of requests to the game server. The game sends a request by calling its kind with the values, and operations.cpp
// names the function that answers it.
//
//     Tess::SS->Request(requests::buyItem(item, count), done);
namespace tess {

enum class HttpMethod { get, post };

// How the game waits for the answer. By default, a request waits in a queue, a wheel turns on the screen, and the run ends
// when the request can't be sent.
enum Manner : unsigned {
    queued = 0,
    atOnce = 1,     // sent at once, without the queue
    unseen = 2,     // shows no wheel
    mayFail = 4,    // a failure doesn't end the run
    lasting = 8,    // stays on the device until it is answered, even if the game is closed
};

struct ServerRequest {
    int number;
    HttpMethod method;
    unsigned manner = queued;
    protocol::Fields fields = {};
    std::string proof = "";    // part of the signature that isn't sent
};

namespace requests {

struct Number {
    const char* name;
    using Value = int64_t;
    static std::string write(int64_t value) { return std::to_string(value); }
    static int64_t read(const auto& sent, const char* name) { return sent.number(name); }
};
struct Text {
    const char* name;
    using Value = std::string;
    static std::string write(const std::string& value) { return value; }
    static const std::string& read(const auto& sent, const char* name) { return sent.text(name); }
};
struct Data {
    const char* name;
    using Value = Json;
    static std::string write(const Json& value) { return value.write(); }
    static Json read(const auto& sent, const char* name) { return Json::parse(sent.text(name)); }
};

}

template<class... Field>
struct RequestKind {
    int number;
    HttpMethod method;
    unsigned manner;
    std::tuple<Field...> fields;

    constexpr RequestKind(int number, HttpMethod method, unsigned manner, Field... fields)
        : number(number), method(method), manner(manner), fields(fields...) {}

    std::vector<std::string> names() const {
        return std::apply([](const auto&... field) { return std::vector<std::string>{field.name...}; }, fields);
    }

    ServerRequest operator()(const typename Field::Value&... values) const {
        auto write = [&](const Field&... field) { return protocol::Fields{{field.name, Field::write(values)}...}; };
        return {number, method, manner, std::apply(write, fields)};
    }

    // For requests with many fields. Fields without a value aren't sent.
    ServerRequest named(protocol::Fields values) const {
        const std::vector<std::string> known = names();
        for (const auto& [name, value] : values) {
            if (std::ranges::find(known, name) == known.end())
                throw std::logic_error("request " + std::to_string(number) + " has no field " + name);
        }
        return {number, method, manner, std::move(values)};
    }
};

namespace requests {

using enum HttpMethod;

// clang-format off
inline constexpr RequestKind
    login{1, post, atOnce, Text{"v"}, Text{"b"}, Text{"uid"}, Text{"pt"}, Text{"sn"}, Text{"sex"}, Text{"age"},
          Text{"session_key"}, Text{"secret"}, Text{"ref"}};

// Purchases send what the button showed: the price, or the current step of an upgrade. So a player never pays more than he
// has seen. Older games don't send it.

// Items and money
inline constexpr RequestKind buyItem{6, post, queued, Number{"itemnum"}, Number{"itemscount"}};
inline constexpr RequestKind buyItemFor{6, post, queued, Number{"itemnum"}, Number{"itemscount"}, Number{"price"}};
inline constexpr RequestKind takeDayGift{6, post, queued, Number{"bonus"}};
inline constexpr RequestKind takeGift{6, post, queued, Text{"give"}};
inline constexpr RequestKind takeGold{6, post, queued, Number{"gold"}};
inline constexpr RequestKind useItem{17, get, unseen, Number{"numitem"}};
inline constexpr RequestKind takeItem{18, get, atOnce | unseen, Number{"numitem"}};
inline constexpr RequestKind rentSpecial{28, get, queued, Number{"specitemnum"}, Number{"tarif"}};
inline constexpr RequestKind buyCubes{5, get, atOnce, Number{"cubesnum"}, Number{"cubestime"}};
inline constexpr RequestKind tellMoney{8, get, atOnce | unseen};
inline constexpr RequestKind changeGold{11, post, queued, Number{"numgold"}};
inline constexpr RequestKind buyVip{23, get, queued, Number{"vipnum"}};
inline constexpr RequestKind tellVip{23, post, queued};
inline constexpr RequestKind tellPacks{1001, post, queued};
inline constexpr RequestKind takePackGift{1002, post, queued, Number{"item"}, Number{"cnt"}};
inline constexpr RequestKind unlock{36, post, queued, Text{"itemCode"}, Number{"needLevel"}};
inline constexpr RequestKind openChest{805, post, queued, Text{"cards"}, Number{"box_id"}, Number{"g"}};
inline constexpr RequestKind openCase{910, post, queued, Number{"box_id"}};
inline constexpr RequestKind saveQuickSlots{668, post, queued, Number{"type"}, Text{"data"}};

// Real money
inline constexpr RequestKind tellStore{1101, post, atOnce | unseen};
inline constexpr RequestKind buyInStore{1102, post, atOnce, Text{"product"}};
inline constexpr RequestKind tellPayments{1103, post, atOnce | unseen | mayFail};
inline constexpr RequestKind finishPayment{1104, post, atOnce | unseen | mayFail, Text{"order"}};

// Weapons
inline constexpr RequestKind buyWeaponForGood{7, get, queued, Number{"weaponnum"}};
inline constexpr RequestKind buyWeapon{27, get, queued, Number{"weaponnum"}, Number{"tarif"}};
inline constexpr RequestKind buyWeaponFor{27, get, queued, Number{"weaponnum"}, Number{"tarif"}, Number{"price"}};
inline constexpr RequestKind buyAmmunition{14, get, queued, Number{"typebullets"}, Number{"tarif"}};
inline constexpr RequestKind upgradeWeapon{700, post, queued, Number{"weapon"}, Number{"q"}};
inline constexpr RequestKind upgradeWeaponFrom{700, post, queued, Number{"weapon"}, Number{"q"}, Number{"step"}};
inline constexpr RequestKind buyWeaponSkin{701, post, queued, Number{"weaponId"}, Number{"index"}};
inline constexpr RequestKind chooseWeaponSkin{702, post, queued, Number{"weaponId"}, Number{"index"}};

// The player
inline constexpr RequestKind rename{12, post, queued, Text{"newname"}};
inline constexpr RequestKind raiseParameter{9, get, queued, Number{"paramnum"}};
inline constexpr RequestKind raiseParameterEarly{34, get, queued, Number{"paramnum"}};
inline constexpr RequestKind raiseParameterFrom{9, get, queued, Number{"paramnum"}, Number{"step"}};
inline constexpr RequestKind raiseParameterEarlyFrom{34, get, queued, Number{"paramnum"}, Number{"step"}};
inline constexpr RequestKind buySkin{10, get, queued, Number{"skinnum"}};
inline constexpr RequestKind chooseSkin{26, get, queued, Number{"skinnum"}};
inline constexpr RequestKind buyClothes{30, get, queued, Number{"clothesnum"}};
inline constexpr RequestKind chooseClothes{31, get, queued, Number{"character"}, Text{"clothes"}};
inline constexpr RequestKind selectCharacter{804, post, queued, Number{"skin"}, Number{"appearance"}};
inline constexpr RequestKind upgradeCharacter{801, post, queued, Number{"char"}, Number{"price"}};

// Cards. Each request is a list, see protocol.h.
inline constexpr RequestKind wearCard{808, post, queued, Data{"replace"}};
inline constexpr RequestKind mergeCards{807, post, queued, Data{"merge"}};
inline constexpr RequestKind sellCards{807, post, queued, Data{"sell"}};
inline constexpr RequestKind craftCard{806, post, queued, Data{"craft"}};

// Battles
inline constexpr RequestKind
    endRound{815, post, lasting, Number{"oldexp"}, Number{"deltaexp"}, Number{"oldfrags"}, Number{"deltafrags"},
             Number{"deltakills"}, Number{"game"}, Number{"mission"}, Text{"crc"}, Number{"oldmoney"}, Number{"deltamoney"},
             Number{"oldlevel"}, Number{"newlevel"}, Number{"dead"}, Number{"win"}, Text{"bonuses"}, Number{"timestamp"},
             Text{"hide"}};
inline constexpr RequestKind endMission{667, post, lasting, Number{"score"}, Number{"mission"}};
inline constexpr RequestKind endClanWar{837, post, queued, Number{"c0"}, Number{"c1"}, Number{"s0"}, Number{"s1"}};
inline constexpr RequestKind
    confirmClanWar{837, post, queued, Number{"c0"}, Number{"c1"}, Number{"s0"}, Number{"s1"}, Number{"clanid"}};
inline constexpr RequestKind noteFrames{325, post, mayFail, Number{"fps"}, Number{"l"}, Text{"m"}};
inline constexpr RequestKind noteLostRoom{2404, post, mayFail, Text{"roomname"}, Text{"plist"}};

// Tasks
inline constexpr RequestKind finishTask{300, post, queued, Number{"score"}, Number{"task"}};
inline constexpr RequestKind claimTask{300, post, queued, Number{"task"}, Number{"score"}, Text{"progress"}};
inline constexpr RequestKind tellTask{301, post, lasting, Number{"task"}, Number{"score"}, Text{"progress"}};
inline constexpr RequestKind claimTaskParts{301, post, queued, Number{"task"}, Number{"score"}, Text{"progress"}};
inline constexpr RequestKind noteTask{301, post, unseen | mayFail, Number{"task"}, Number{"score"}, Text{"progress"}};

// Other players
inline constexpr RequestKind notePresence{32, get, atOnce | unseen | mayFail};
inline constexpr RequestKind findFriends{905, post, queued, Text{"ids"}};
inline constexpr RequestKind tellFriends{905, post, queued};
inline constexpr RequestKind askFriend{907, post, queued, Number{"oid"}};
inline constexpr RequestKind answerFriend{907, post, queued, Number{"oid"}, Number{"type"}};
inline constexpr RequestKind tellBest{201, post, queued, Text{"mode"}};
inline constexpr RequestKind tellNames{906, post, queued, Text{"ids"}};
inline constexpr RequestKind setViralState{906, post, queued, Number{"vid"}, Number{"value"}};
inline constexpr RequestKind tellViralState{906, post, queued, Number{"vid"}};
inline constexpr RequestKind noteSocialMission{901, post, queued, Number{"mission"}};
inline constexpr RequestKind takeSocialReward{902, post, queued};

// Clans
inline constexpr RequestKind listClans{830, post, queued, Number{"d"}};
inline constexpr RequestKind searchClans{830, post, queued, Text{"find"}};
inline constexpr RequestKind foundClan{831, post, queued, Text{"name"}, Text{"sname"}, Text{"home"}};
inline constexpr RequestKind tellOwnClan{832, post, queued};
inline constexpr RequestKind decideOnMember{833, post, queued, Number{"other"}, Number{"t"}};
inline constexpr RequestKind changeClan{834, post, queued, Text{"name"}, Text{"sname"}, Number{"clan"}, Text{"home"}};
inline constexpr RequestKind applyToClan{835, post, queued, Number{"cid"}};
inline constexpr RequestKind leaveClan{836, post, queued, Number{"cid"}};
inline constexpr RequestKind deleteClan{837, post, queued, Number{"clan"}};

// Moderators
inline constexpr RequestKind ban{1314, post, queued, Text{"uid"}};
inline constexpr RequestKind tellBan{1314, post, queued, Text{"uid"}, Number{"p"}};
inline constexpr RequestKind kick{1315, post, queued, Text{"uid"}};
// clang-format on

}

}
