#include "game/progress/TaskDesc.h"

#include "game/core/DataUtils.h"
#include "game/progress/TaskBox.h"

namespace tess {

namespace {

// Reads "b3:5" as five kills with weapons of group 3. The letter is the type; types without a group are written "a10".
SubTaskDesc readPart(const std::string& text) {
    const std::string_view numbers = std::string_view(text).substr(std::min<size_t>(1, text.size()));
    const size_t middle = numbers.find(':');
    const bool hasKind = middle != numbers.npos;
    SubTaskDesc part{.type = text.empty() ? -1 : text[0] - 'a',
                     .kind = hasKind ? DataUtils::ParseInt(numbers.substr(0, middle)) : 0,
                     .target = DataUtils::ParseInt(hasKind ? numbers.substr(middle + 1) : numbers)};
    if (part.type < SubTaskDesc::kill || part.type > SubTaskDesc::killGren)
        throw std::invalid_argument("this is no part of a task: " + text);
    return part;
}

}

void TaskDesc::describe(Describe<TaskDesc>& task) {
    task.field("id", &TaskDesc::id)
        .field("title", &TaskDesc::title)
        .field("ico", &TaskDesc::ico)
        .field("score", &TaskDesc::score)
        .field("episode", &TaskDesc::episode)
        .field("daily", &TaskDesc::daily)
        .field("type", &TaskDesc::Type);
}

Asset<TaskDesc> TaskDesc::of(const TasksDesc& from) {
    auto task = make<TaskDesc>();
    task->id = from.id;
    task->title = from.title;
    task->score = from.score;
    if (!from.dt.empty()) task->dt = DateTime::parse(from.dt);
    task->episode = from.episode;
    task->daily = from.daily;
    task->Type = from.Type;
    task->config = TaskBox::parseTaskParams(from.config);
    task->progress = from.progress.empty() ? std::vector<Value>(4, 0) : TaskBox::parseTaskParams(from.progress);
    task->money = from.monay;
    task->gold = from.gold;
    task->bonus = parseBonuses(from.bonus);
    return task;
}

List<SubTaskDesc> TaskDesc::parts() const {
    List<SubTaskDesc> parts;
    for (const Value& part : config) {
        if (part.empty()) break;
        parts.push_back(readPart(part.toText()));
    }
    return parts;
}

List<int> TaskDesc::goals() const {
    auto number = [&](size_t place) { return config.at(place).as<int>(0); };
    switch (Type) {
    case TaskType::daily3: {
        List<int> goals;
        for (const SubTaskDesc& part : parts()) goals.push_back(part.target);
        return goals;
    }
    case TaskType::holdNSeconds: return {number(1)};
    case TaskType::buyWeapon: return {1};
    case TaskType::buyItem: return {number(2)};
    default: return {number(0)};
    }
}

int TaskDesc::reached(size_t part) const { return part < progress.size() ? progress[part].as<int>(0) : 0; }

int TaskDesc::openRewards() const {
    int open = 0;
    for (size_t part = 0; part < goals().size(); ++part) open |= isReached(part) && !isPaid(part) ? 1 << part : 0;
    return open;
}

void TaskDesc::add(size_t part, int count) {
    if (part >= progress.size()) progress.resize(part + 1);
    progress[part] = reached(part) + count;
}

}
