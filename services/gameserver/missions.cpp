#include "services/gameserver/PlayTime.h"
#include "services/gameserver/operations.h"

#include <algorithm>

namespace tess {

namespace {

constexpr int64_t bestScore = 1000;

// A mission is open if it is the first one, if the one before it was won, or if it was unlocked with coins.
bool isOpen(const Account& account, const Json& missions, size_t place) {
    auto number = [&](size_t at) { return missions[at]["id"].as<int64_t>(); };
    return place == 0 || account.get(Goods::missionScores, number(place - 1)) > 0 ||
           account.get(Goods::openMissions, number(place)) > 0;
}

}

Json missionsOf(const Account& account, const Catalogue& catalogue) {
    std::vector<Json> list;
    for (const Json& mission : catalogue["missions"]) {
        Json whole = mission;
        const int64_t score = account.get(Goods::missionScores, mission["id"].as<int64_t>());
        whole.set("ico", "Missions/prev_" + mission["id"].text());
        whole.set("mapname", "");    // the game has a name for the map
        whole.set("desc", "mission_desc" + mission["id"].text());
        whole.set("score", score > 0 ? Json(score) : Json());
        whole.set("wave", Json());
        whole.set("maxscore", bestScore);
        whole.set("gold", 0);
        list.push_back(whole);
    }
    return list;
}

// Books a won mission. The first success gives the full reward, and later ones a tenth of the money. A player who has
// followed a friend into a mission that isn't open to him gets nothing.
std::string endMission(Call& call, int64_t score, int64_t number) {
    constexpr int64_t mostADay = 50, experience = 100;    // the game shows the same experience
    const Json& missions = call.catalogue["missions"];
    const auto mission = std::ranges::find(missions, number, [](const Json& one) { return one["id"].as<int64_t>(); });
    if (mission == missions.end()) throw BadRequest("no mission " + std::to_string(number));
    Account& account = call.account;
    const int64_t before = account.get(Goods::missionScores, number), money = (*mission)["money"].as<int64_t>();
    auto answer = [&](bool isFirst, int64_t learned) {
        return Json::object({{"avail", Json::array(0, account.money())},
                             {"mission", number},
                             {"score", account.get(Goods::missionScores, number)},
                             {"firsttime", isFirst},
                             {"exp", learned},
                             {"level", account.get(Entry::level)}})
            .write();
    };
    if (before == 0 && !isOpen(account, missions, static_cast<size_t>(mission - missions.begin()))) return answer(false, 0);
    constexpr int64_t shortest = 30, saved = 5;    // seconds of the shortest mission; missions that can wait to be reported
    if (!PlayTime(account, "mission", shortest, saved * shortest, call.time).take(shortest)) return answer(false, 0);
    const bool isPaid = account.claim("missions", 1, mostADay, call.time) || before == 0;
    if (isPaid) {
        account.earn(before == 0 ? money : money / 10);
        learn(call, experience);
    }
    if (before == 0) give(account, call.catalogue, (*mission)["bonus"].text());
    account.set(Goods::missionScores, number, std::max(before, std::clamp<int64_t>(score, 1, bestScore)));
    return answer(before == 0, isPaid ? experience : 0);
}

}
