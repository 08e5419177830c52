#include "game/progress/TaskBox.h"

#include "engine/base/Json.h"
#include "engine/base/Random.h"
#include "game/core/AuxFunc.h"
#include "game/core/ClientRoot.h"
#include "game/core/DataUtils.h"
#include "game/core/Tess.h"
#include "game/server/GameParamsScript.h"
#include "game/server/ServerScript.h"
#include "game/server/login.h"

#include <algorithm>
#include <charconv>
#include <optional>

namespace tess {

namespace {

const LoginPart part("tss", [](const Json& list) {
    if (list.size() > 0)
        TaskBox::parse(list);
    else
        TaskBox::localParse();
    Tess::OH->tasks = TaskBox::selectTasks();
});

constexpr size_t leastParams = 6;
const std::vector<Value> noProgress(4, 0);

int number(const Json& value) { return value.isNull() ? 0 : DataUtils::ParseInt(value.text()); }

Asset<TaskDesc> readTask(const Json& json) {
    auto task = make<TaskDesc>();
    auto given = [&](const char* key) {
        const Json* value = json.find(key);
        return value && !value->isNull() && !value->text().empty() ? value->text() : "";
    };
    task->id = DataUtils::ParseInt(json["id"].text());
    task->title = given("name");
    if (task->title.empty()) task->title = "task_name[" + std::to_string(task->id) + "]";    // a key of the texts
    task->ico = json["ico"].text();
    task->score = number(json["score"]);
    if (!json["dt"].isNull()) task->dt = DateTime::parse(json["dt"].text());
    task->episode = DataUtils::ParseInt(json["grp_id"].text());
    task->daily = number(json["daily"]) == 1;
    task->Type = static_cast<TaskType>(DataUtils::ParseInt(json["type"].text()));
    task->config = json["params"].isNull() ? std::vector<Value>(2, 0) : TaskBox::parseTaskParams(json["params"].text());
    const std::string progress = given("progress");
    task->progress = progress.empty() ? noProgress : TaskBox::parseTaskParams(progress);
    task->money = DataUtils::ParseInt(json["money"].text());
    task->gold = DataUtils::ParseInt(json["gold"].text());
    task->bonus = parseBonuses(json["bonus"].text());
    return task;
}

// The task of the day stays the same all day. When it is done, the next one comes tomorrow. While a reward of an earlier one
// waits for the player, that one stays.
Asset<TaskDesc> taskOfTheDay(DateTime now) {
    Asset<TaskDesc> chosen;
    TaskList candidates;
    bool isDone = false;
    for (const Asset<TaskDesc>& task : TaskBox::tasks) {
        if (!task->daily) continue;
        if (task->openRewards() != 0) return task;
        const bool isOfToday = task->dt.date() == now.date();
        if (task->isCompleted()) {
            isDone |= isOfToday;    // it may also be an earlier one whose rewards were taken today
            if (isOfToday || task->dt.plusHours(TaskBox::restHours) >= now) continue;    // not offered again for restHours
            task->score = 0;
            task->progress = noProgress;
        } else if (isOfToday) {
            chosen = task;
        }
        candidates.push_back(task);
    }
    if (!chosen && !isDone && !candidates.empty()) chosen = anyOf(candidates);
    if (chosen) chosen->dt = now.date();
    return chosen;
}

}

DateTime TaskBox::now() {
    const bool isKnown = Tess::SS && Tess::SS->serverTime > 0;
    return isKnown ? DateTime::utc(Tess::SS->GetUTC()) : DateTime::utcNow();
}

void TaskBox::parse(const Json& list) {
    TaskList fresh;
    for (const Json& task : list.items()) fresh.push_back(readTask(task));
    tasks = std::move(fresh);
    isValid = true;
}

void TaskBox::localParse() {
    TaskList fresh;
    for (const Asset<TasksDesc>& task : Tess::GPS->tasks) fresh.push_back(TaskDesc::of(*task));
    tasks = std::move(fresh);
    isValid = true;
}

TaskList TaskBox::selectTasks(DateTime now) {
    TaskList selected;
    for (int episode = 1; episode <= 4; ++episode) {
        auto isNext = [&](const Asset<TaskDesc>& task) { return task->episode == episode && task->score < 1; };
        auto next = std::ranges::find_if(tasks, isNext);
        if (next != tasks.end()) selected.push_back(*next);
    }
    if (selected.size() >= 3) return selected;
    if (Asset<TaskDesc> daily = taskOfTheDay(now)) selected.push_back(daily);
    return selected;
}

void TaskBox::updateTask(int id, int score) {
    for (const Asset<TaskDesc>& task : tasks) {
        if (task->id != id) continue;
        task->score = score;
        if (task->isCompleted()) task->dt = now();
        return;
    }
}

Asset<TaskDesc> TaskBox::FindTaskById(int id) {
    auto task = std::ranges::find_if(tasks, [&](const Asset<TaskDesc>& task) { return task->id == id; });
    return task != tasks.end() ? *task : tasks.empty() ? nullptr : tasks[0];
}

DateTime TaskBox::nextDaily(DateTime now) {
    const DateTime tomorrow = now.date().plusDays(1);
    std::optional<DateTime> next;
    for (const Asset<TaskDesc>& task : tasks) {
        if (!task->daily) continue;
        const DateTime back = task->isCompleted() ? std::max(tomorrow, task->dt.plusHours(restHours)) : tomorrow;
        next = next ? std::min(*next, back) : back;
    }
    return next.value_or(tomorrow);
}

TaskList TaskBox::FindStory(int episode) {
    TaskList story;
    std::ranges::copy_if(tasks, std::back_inserter(story), [&](const auto& task) { return task->episode == episode; });
    return story;
}

std::vector<Value> TaskBox::parseTaskParams(std::string_view text) {
    std::vector<Value> values;
    for (std::string_view piece : StringExtensions::Pieces(text, ';')) {
        int whole = 0;
        const char* end = piece.data() + piece.size();
        auto read = std::from_chars(piece.data(), end, whole);
        values.push_back(!piece.empty() && read.ec == std::errc() && read.ptr == end ? Value(whole) : Value(piece));
    }
    values.resize(std::max(values.size(), leastParams));
    return values;
}

std::string TaskBox::EncodeProgress(const std::vector<Value>& values) {
    std::string text;
    for (const Value& value : values) text += (&value == values.data() ? "" : ";") + (value.empty() ? "" : value.toText());
    return text;
}

}
