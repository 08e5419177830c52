#pragma once

#include "engine/base/Allowance.h"

#include <map>
#include <string>

namespace tess::relay {

// An allowance for each user, or for each address. Allowances outlive connections, since a new connection costs nothing.
class UserAllowances {
public:
    UserAllowances(double perSecond, double most) : fresh_(perSecond, most), fullAfter_(most / perSecond) {}

    bool take(const std::string& userId, double now, double amount = 1) {
        if (entries_.size() >= cleanedAt_) {
            std::erase_if(entries_, [&](const auto& entry) { return entry.second.usedAt + fullAfter_ <= now; });
            cleanedAt_ = std::max(leastCleaned, 2 * entries_.size());
        }
        Entry& entry = entries_.try_emplace(userId, Entry{fresh_, now}).first->second;
        entry.usedAt = now;
        return entry.allowance.take(amount, now);
    }
    void giveBack(const std::string& userId, double now, double amount = 1) {
        if (const auto entry = entries_.find(userId); entry != entries_.end()) entry->second.allowance.take(-amount, now);
    }
    void refill(const std::string& userId) { entries_.erase(userId); }

private:
    struct Entry {
        Allowance allowance;
        double usedAt;
    };
    static constexpr size_t leastCleaned = 1000;
    const Allowance fresh_;
    const double fullAfter_;    // seconds without use
    std::map<std::string, Entry> entries_;
    size_t cleanedAt_ = leastCleaned;
};

}
