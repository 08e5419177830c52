#include "services/relay/Attendance.h"

#include <algorithm>

namespace tess {

std::vector<Attendance::Visit> Attendance::of(int64_t account) const {
    const std::lock_guard lock(mutex_);
    const double now = clock_();
    std::vector<std::pair<double, Visit>> visits;    // with the seconds since the account left
    for (const auto& [_, room] : rooms_) {
        const auto own = std::ranges::find(room.entries, account, &Entry::account);
        if (own == room.entries.end()) continue;
        Visit visit{room.name, {}};
        for (const Entry& entry : room.entries) {
            const double until = entry.left ? entry.left : now;
            visit.stays.push_back({entry.account, entry.before + until - entry.since, now - until});
        }
        visits.push_back({own->left ? now - own->left : -1, std::move(visit)});
    }
    std::ranges::sort(visits, {}, [](const auto& visit) { return visit.first; });
    std::vector<Visit> answer;
    for (auto& [_, visit] : visits) answer.push_back(std::move(visit));
    return answer;
}

void Attendance::enter(int64_t room, const std::string& name, int64_t account) {
    const std::lock_guard lock(mutex_);
    auto& [_, entries] = rooms_.try_emplace(room, Room{name, {}}).first->second;
    const auto known = std::ranges::find(entries, account, &Entry::account);
    if (known == entries.end())
        entries.push_back({account, clock_(), 0, 0});
    else if (known->left)
        *known = {account, clock_(), known->before + known->left - known->since, 0};
}

void Attendance::leave(int64_t room, int64_t account) {
    const std::lock_guard lock(mutex_);
    for (Entry& entry : rooms_.at(room).entries) {
        if (entry.account == account) entry.left = clock_();
    }
}

void Attendance::forgetOld() {
    const std::lock_guard lock(mutex_);
    const double now = clock_();
    for (auto& [_, room] : rooms_)
        std::erase_if(room.entries, [&](const Entry& entry) { return entry.left && entry.left + keptFor <= now; });
    std::erase_if(rooms_, [](const auto& room) { return room.second.entries.empty(); });
}

}
