/*
 * Keeps the missions of the login reply, works out which are open and what they pay, chooses among
 * them and reports finished ones to the server. `parse` fills the shared list, and the answer that
 * `End` waits for changes a score in it. Neither of them updates `enabled` or the current rewards,
 * so `updateMissions` has to run after both. It also reads the unlocked missions from the profile.
 */
#include "game/progress/MissionBox.h"

#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/base/format.h"
#include "game/catalogue/EndGameStats.h"
#include "game/core/AuxFunc.h"
#include "game/core/DataUtils.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/core/numberWords.h"
#include "game/server/GameParamsScript.h"
#include "game/server/InventoryScript.h"
#include "game/server/ServerScript.h"
#include "game/server/login.h"

#include <algorithm>

namespace tess {

namespace {

const LoginPart part("mss", &MissionBox::parse);

constexpr size_t leastConfig = 6;

int number(const Json& value) { return DataUtils::ParseInt(value.text()); }

// The pieces are views into the text, so a local variable must keep it alive during the loop.
List<int> numbers(const Json& value, char separator) {
    List<int> numbers;
    const std::string text = value.text();
    for (std::string_view piece : StringExtensions::Pieces(text, separator)) numbers.push_back(DataUtils::ParseInt(piece));
    return numbers;
}

MissionDesc readMission(const Json& json) {
    MissionDesc mission;
    mission.id = number(json["id"]);
    mission.title = json["mapname"].text();
    if (mission.title.empty()) mission.title = "mission_name[" + std::to_string(mission.id) + "]";    // a key of the texts
    mission.desc = json["desc"].text();
    mission.ico = json["ico"].text();
    if (!json["score"].isNull()) mission.score = number(json["score"]);
    if (!json["wave"].isNull()) mission.wave = numbers(json["wave"], ' ');
    mission.mapId = json["map_id"].text();
    mission.maxscore = number(json["maxscore"]);
    mission.type = static_cast<MissionType>(number(json["type"]));
    // Without parameters the list still gets two zeros, because `GetMissionDesc` reads the first
    // two numbers unasked.
    if (json["params"].isNull()) {
        mission.config.resize(2);
    } else {
        mission.config = numbers(json["params"], ';');
        // A short list is filled up with zeros, a longer one stays whole: "10;60" becomes 10, 60,
        // 0, 0, 0, 0.
        mission.config.resize(std::max(mission.config.size(), leastConfig));
    }
    // Until `updateMissions` runs, the current reward is that of a first success.
    mission.money = mission.firstMoney = number(json["money"]);
    mission.gold = mission.firstGold = number(json["gold"]);
    mission.offline = number(json["online"]) == 0;
    mission.bonus = parseBonuses(json["bonus"].text());
    return mission;
}

// An empty description stands in when there are no missions, so that `FindMissionById` has
// something to return.
MissionDesc firstMission() { return MissionBox::missions.empty() ? MissionDesc() : MissionBox::missions[0]; }

}

// The new list is built aside and moved in last. An entry that throws therefore leaves the old
// missions and `isValid` as they were.
void MissionBox::parse(const Json& list) {
    List<MissionDesc> read;
    for (const Json& mission : list.items()) read.push_back(readMission(mission));
    missions = std::move(read);
    isValid = true;
}

// `before` carries the score of the preceding mission. With the scores 2, 0, 0 the first two
// missions are open and the third is closed, unless the profile unlocks it.
void MissionBox::updateMissions() {
    int before = 1;    // the first mission is always open
    for (MissionDesc& mission : missions) {
        mission.enabled = before > 0 || Tess::GPS->missionUnlock[mission.id];
        const bool isDone = mission.score >= 1;
        // A repeated success pays no gold and a tenth of the money, rounded down: 259 becomes 25.
        // Starting from the first rewards keeps a second call from reducing them again.
        mission.gold = isDone ? 0 : mission.firstGold;
        mission.money = isDone ? mission.firstMoney / 10 : mission.firstMoney;
        before = mission.score;
    }
}

// Ids that aren't in the list are ignored.
void MissionBox::updateMission(int id, int score) {
    auto mission = std::ranges::find(missions, id, &MissionDesc::id);
    if (mission != missions.end()) mission->score = score;
}

MissionDesc MissionBox::FindMissionById(int id) {
    auto mission = std::ranges::find(missions, id, &MissionDesc::id);
    return mission == missions.end() ? firstMission() : *mission;
}

// Each mission is chosen with a chance of one half, in their order. When the luck leaves none, the first one is chosen.
std::optional<MissionDesc> MissionBox::RandomMission(MissionType goal) {
    std::optional<MissionDesc> first;
    for (const MissionDesc& mission : missions) {
        if (!mission.enabled || mission.type != goal) continue;
        // Earlier missions are favoured: of three candidates the first is chosen with 5/8, which
        // includes the 1/8 where luck leaves none, the second with 1/4 and the third with 1/8.
        if (randomFloat(0, 1) > 0.5f) return mission;
        if (!first) first = mission;
    }
    return first;
}

// The remainder of a negative number is negative or zero in C++, hence the added count: with five
// missions, −1 gives −1 + 5 = 4, the last one.
MissionDesc MissionBox::selectMission(int index) {
    const int count = static_cast<int>(missions.size());
    return missions[count == 0 ? 0 : (index % count + count) % count];
}

// The scores 3, 1, 0 give 2. When all missions are done, the result is the last index, and −1 for
// an empty list.
int MissionBox::selectMissionId() {
    auto next = std::ranges::find_if(missions, [](const MissionDesc& mission) { return mission.score < 1; });
    return static_cast<int>(next == missions.end() ? missions.size() : next - missions.begin() + 1) - 1;
}

// Goals

std::string MissionBox::GetMissionDesc(const MissionDesc& mission) {
    const std::string& goal = Localize::MissionType[static_cast<size_t>(mission.type)];
    const std::string thing = "name_of_prefab";
    // `config[0]` is the number of monsters and `config[1]` a time, except that `survival` prints
    // `config[1]` as a plain number.
    auto monsters = [&] { return monsterWord(mission.config[0]); };
    switch (mission.type) {
    case MissionType::holdNSeconds: return formatText(goal, formatTime(mission.config[1]));
    case MissionType::killNMonsters: return formatText(goal, mission.config[0], monsters());
    case MissionType::findNitems: return formatText(goal, thing);
    case MissionType::findNitemsInMSeconds: return formatText(goal, thing, formatTime(mission.config[1]));
    case MissionType::killNMonstersInMSeconds:
        return formatText(goal, mission.config[0], monsters(), formatTime(mission.config[1]));
    case MissionType::survival: return formatText(goal, mission.config[1]);
    default: return goal;
    }
}

// Ends of missions

namespace {

// Adds the reward to the profile. The server has already booked it.
void takeReward(int missionId, const Json& answer) {
    if (const Json* experience = answer.find("exp")) {
        Tess::GPS->learn(experience->as<int>());
        Tess::GPS->playerLevel = answer["level"].as<int>();
    }
    // The bonus belongs to the first success. Experience, handled above, is added for later ones
    // too.
    const Json* isFirst = answer.find("firsttime");
    if (!isFirst || !isFirst->as<bool>()) return;
    // The loop uses a member of a temporary copy, and binding to it keeps the whole copy alive
    // until the loop ends.
    for (const auto& [bonus, count] : MissionBox::FindMissionById(missionId).bonus) {
        constexpr int forGood = -1;
        const FastInventar thing = thingOf(bonus);
        Tess::IS->GiveItem(thing, thing.is(InventarType::weapons) ? forGood : count);
    }
}

}

void MissionBox::End(int missionId, const EndGameStats& stats, Done done) {
    // The answer comes after `End` has returned, so the id is copied and `done` is moved into the
    // function.
    auto take = [missionId, done = std::move(done)](const std::string& text) {
        Json answer;
        try {
            answer = Json::parse(text);
            // This is the new balance and not a gain, so it replaces the old one.
            Tess::GPS->playerMoney = number(answer["avail"][1]);
            updateMission(answer["mission"].as<int>(), answer["score"].as<int>());
            takeReward(missionId, answer);
        } catch (const std::exception& error) {
            // Whatever was stored before the exception stays. `done` is called in either case, so
            // that the caller doesn't wait in vain.
            logException("the answer to a mission's end", error);
            answer = {};
        }
        done(answer);
    };
    Tess::SS->Request(requests::endMission(std::max(stats.playerExp, 1), missionId), {*Tess::GPS, std::move(take)});
}

}
