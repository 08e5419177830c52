#include "engine/base/WallClock.h"
#include "services/gameserver/PlayTime.h"
#include "services/gameserver/operations.h"

#include <algorithm>
#include <sstream>

// Tasks between battles. The game counts events in battles and reports them; the server itself knows what a player owns.
// Each task is paid once.
namespace tess {

namespace {

constexpr int64_t mostCounted = 1'000'000;
constexpr int buyWeapon = 7, buyItem = 8, threeADay = 10;    // types of tasks

std::vector<std::string> pieces(const std::string& list) {
    std::vector<std::string> pieces;
    std::istringstream stream(list);
    for (std::string piece; std::getline(stream, piece, ';');) pieces.push_back(piece);
    return pieces;
}

// A player's progress in a task.
struct Progress {
    int64_t score = 0;    // for a task of the day: one bit for each part that was paid
    std::vector<int64_t> counts;
    int64_t time = 0;    // time of the last payment
};

// A finished task of the day can come back on another day, after 8 hours. The server's clock may have been ahead when it was done.
bool isBack(const Json& task, const Progress& done, int64_t now) {
    constexpr int64_t day = 86400, rest = 8 * 3600;
    const int64_t allParts = (1 << task["goals"].size()) - 1;
    return task["daily"].as<int>() == 1 && done.score == allParts && now / day != done.time / day &&
           std::abs(now - done.time) > rest;
}

Progress readProgress(const Account& account, const Json& task, int64_t now) {
    Progress progress{.counts = std::vector<int64_t>(task["goals"].size())};
    auto row = account.database().query("SELECT score, progress, time FROM tasks WHERE account = ?1 AND task = ?2",
                                        account.id(), task["id"].as<int64_t>());
    if (!row.next()) return progress;
    Progress stored{row.number(0), progress.counts, row.number(2)};
    const std::vector<std::string> counts = pieces(row.text(1));
    for (size_t i = 0; i < std::min(counts.size(), stored.counts.size()); ++i)
        stored.counts[i] = wholeNumber(counts[i]).value_or(0);
    return isBack(task, stored, now) ? progress : stored;
}

void store(const Account& account, const Json& task, const Progress& progress) {
    account.database().run("INSERT OR REPLACE INTO tasks (account, task, score, progress, time) VALUES (?1, ?2, ?3, ?4, ?5)",
                           account.id(), task["id"].as<int64_t>(), progress.score, joined(progress.counts), progress.time);
}

const Json* findTask(const Catalogue& catalogue, int64_t id) {
    for (const Json& task : catalogue["tasks"]) {
        if (task["id"].as<int64_t>() == id) return &task;
    }
    return nullptr;
}

// Each episode is a series of tasks. A task is open when all tasks before it are done.
bool isOpen(Call& call, const Json& wanted) {
    for (const Json& task : call.catalogue["tasks"]) {
        if (task["grp_id"].as<int>() != wanted["grp_id"].as<int>()) continue;
        if (readProgress(call.account, task, call.time).score == 0) return &task == &wanted;
    }
    return false;
}

bool isReached(Call& call, const Json& task, const Progress& progress) {
    const int type = task["type"].as<int>();
    const int64_t goal = task["goals"][0].as<int64_t>();
    if (type != buyWeapon && type != buyItem) return progress.counts[0] >= goal;
    const int64_t thing = wholeNumber(pieces(task["params"].text()).at(0)).value_or(-1);
    return call.account.get(type == buyWeapon ? Goods::weapons : Goods::items, thing) >= goal;
}

// Money, and the codes and counts of things.
struct Reward {
    int64_t money = 0;
    std::string things;
};

void pay(Call& call, const std::string& code, const std::string& count, Reward& reward) {
    const std::string thing = code + ";" + count;
    give(call.account, call.catalogue, thing);
    if (code == "$")
        reward.money += wholeNumber(count).value_or(0);
    else
        reward.things += (reward.things.empty() ? "" : ";") + thing;
}

// False when the task isn't finished, or was already paid.
bool finish(Call& call, int64_t id, int64_t score, Reward& reward) {
    const Json* task = findTask(call.catalogue, id);
    if (!task || (*task)["type"].as<int>() == threeADay) return false;
    Progress progress = readProgress(call.account, *task, call.time);
    if (progress.score != 0 || !isOpen(call, *task) || !isReached(call, *task, progress)) return false;
    reward.money = (*task)["money"].as<int64_t>();
    call.account.earn(reward.money);
    const std::vector<std::string> things = pieces((*task)["bonus"].text());
    for (size_t i = 0; i + 1 < things.size(); i += 2) pay(call, things[i], things[i + 1], reward);
    progress.score = std::clamp<int64_t>(score, 1, mostCounted);
    progress.time = call.time;
    store(call.account, *task, progress);
    return true;
}

int64_t scoreOf(Call& call, int64_t id) {
    const Json* task = findTask(call.catalogue, id);
    return task ? readProgress(call.account, *task, call.time).score : 0;
}

}

// The goals of the day take turns. An open one is sent with the next day on which it is the task of the day, so that a game that
// stays open over midnight chooses the same one as a game that starts later.
std::vector<Json> tasksOf(const Account& account, const Catalogue& catalogue, int64_t time) {
    constexpr int64_t day = 86400;
    auto isDaily = [](const Json& task) { return task["daily"].as<int>() == 1; };
    const int64_t dailies = std::ranges::count_if(catalogue["tasks"], isDaily), today = time / day;
    int64_t turn = 0;
    std::vector<Json> list;
    for (const Json& task : catalogue["tasks"]) {
        const Progress progress = readProgress(account, task, time);
        Json whole = task;
        whole.set("name", "");    // the game has a name for the task
        whole.set("score", progress.score);
        whole.set("progress", joined(progress.counts));
        int64_t date = progress.time;
        if (isDaily(task)) {
            const int64_t wait = ((turn++ - today) % dailies + dailies) % dailies;
            const bool isDone = progress.score == (1 << task["goals"].size()) - 1;
            if (!isDone) date = (today + wait) * day;
        }
        whole.set("dt", date > 0 ? Json(DateTime::utc(static_cast<double>(date)).text()) : Json());
        list.push_back(whole);
    }
    return list;
}

std::string finishTask(Call& call, int64_t score, int64_t id) {
    Reward reward;
    finish(call, id, score, reward);
    const int64_t money = call.account.money();
    return Json::object({{"avail", Json::array(money, money)}, {"task", id}, {"score", scoreOf(call, id)}}).write();
}

std::string claimTask(Call& call, int64_t id, int64_t score, const std::string&) {
    Reward reward;
    finish(call, id, score, reward);
    return Json::object({{"money", reward.money}, {"bonus", reward.things}, {"score", scoreOf(call, id)}}).write();
}

// If `score` has a new bit, the request claims that part's reward; otherwise it reports progress. When the game has missed a
// payment or a new day, nothing is added, and the answer brings the game up to date.
std::string tellTask(Call& call, int64_t id, int64_t score, const std::string& counts) {
    const Json* task = findTask(call.catalogue, id);
    if (!task) return Json::object({{"score", 0}}).write();
    const Json& goals = (*task)["goals"];
    Progress progress = readProgress(call.account, *task, call.time);
    Reward reward;
    if (score == progress.score) {
        // On average, nobody achieves more than one counted event a second.
        constexpr int64_t aRound = 180, saved = 5;
        PlayTime played(call.account, "task " + std::to_string(id), aRound, saved * aRound, call.time);
        const int64_t left = played.left();
        int64_t most = 0;
        const std::vector<std::string> told = pieces(counts);
        for (size_t i = 0; i < std::min(told.size(), goals.size()); ++i) {
            int64_t& count = progress.counts[i];
            const int64_t more =
                std::clamp<int64_t>(std::clamp<int64_t>(wholeNumber(told[i]).value_or(0), 0, mostCounted) - count, 0, left);
            count += more;
            most = std::max(most, more);
        }
        if (most > 0) played.take(most);
    } else if ((*task)["type"].as<int>() == threeADay) {
        const std::vector<std::string> things = pieces((*task)["bonus"].text());
        for (size_t part = 0; part < goals.size() && part * 2 + 1 < things.size(); ++part) {
            const bool isWanted = score >> part & 1 && !(progress.score >> part & 1);
            if (!isWanted || progress.counts[part] < goals[part].as<int64_t>()) continue;
            pay(call, things[part * 2], things[part * 2 + 1], reward);
            progress.score |= 1 << part;
            progress.time = call.time;
        }
    }
    store(call.account, *task, progress);
    Json answer = Json::object({{"score", progress.score}, {"progress", joined(progress.counts)}});
    if (reward.money > 0) answer.set("money", reward.money);
    if (!reward.things.empty()) answer.set("gift", reward.things);
    return answer.write();
}

}
