#include "services/gameserver/operations.h"

#include <algorithm>

namespace tess {

namespace {

constexpr int64_t bestScore = 1000;

}

Json missionsOf(const Account& account, const Catalogue& catalogue) {
    std::vector<Json> list;
    for (const Json& mission : catalogue["missions"]) {
        Json whole = mission;
        const int64_t score = account.get(Goods::missionScores, mission["id"].as<int64_t>());
        whole.set("ico", "Missions/prev_" + mission["id"].text());
        whole.set("mapname", "");    // the game has a name for it
        whole.set("desc", "mission_desc" + mission["id"].text());
        whole.set("score", score > 0 ? Json(score) : Json());
        whole.set("wave", Json());
        whole.set("maxscore", bestScore);
        whole.set("gold", 0);
        list.push_back(whole);
    }
    return list;
}

// A mission that was won. It gives all that it promises once, and a tenth of its money from then on.
std::string endMission(Call& call, int64_t score, int64_t number) {
    constexpr int64_t mostADay = 50, experience = 100;    // the game shows it, too
    const Json& missions = call.catalogue["missions"];
    const auto mission = std::ranges::find(missions, number, [](const Json& one) { return one["id"].as<int64_t>(); });
    if (mission == missions.end()) throw BadRequest("no mission " + std::to_string(number));
    Account& account = call.account;
    const int64_t before = account.get(Goods::missionScores, number), money = (*mission)["money"].as<int64_t>();
    const bool isPaid = account.claim("missions", 1, mostADay, call.time) || before == 0;
    if (isPaid) {
        account.earn(before == 0 ? money : money / 10);
        learn(call, experience);
    }
    if (before == 0) give(account, call.catalogue, (*mission)["bonus"].text());
    account.set(Goods::missionScores, number, std::max(before, std::clamp<int64_t>(score, 1, bestScore)));
    return Json::object({{"avail", Json::array(0, account.money())},
                         {"mission", number},
                         {"score", account.get(Goods::missionScores, number)},
                         {"firsttime", before == 0},
                         {"exp", isPaid ? experience : 0},
                         {"level", account.get(Entry::level)}})
        .write();
}

}
