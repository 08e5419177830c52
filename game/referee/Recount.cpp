/*
 * Works out which deeds this client has missed. ask() drops all earlier state and stores the own
 * counts, note() gathers news while the question is open, and hear() takes both out of each
 * answer. The rest goes to a vote, and each call returns only the difference from what was
 * returned before.
 */
#include "game/referee/Recount.h"

#include <utility>

namespace tess {

Deeds& Deeds::operator+=(const Deeds& more) {
    kills += more.kills;
    deaths += more.deaths;
    infected += more.infected;
    return *this;
}

Deeds& Deeds::operator-=(const Deeds& less) {
    kills -= less.kills;
    deaths -= less.deaths;
    infected -= less.infected;
    return *this;
}

void Recount::ask(const Counts& own, int self) {
    *this = {};
    isOpen = true;
    own_ = own;
    self_ = self;
}

void Recount::note(int reporter, int avatar, const Deeds& news) {
    if (isOpen) news_.push_back({reporter, avatar, news, isInRoom_});
}

// A member counts his own reports before the room hears of them. His answer comes after all that he had counted by then.
bool Recount::isKnownTo(int member, const News& news) const {
    return news.reporter == member || (news.reporter != self_ && !news.isAfterQuestion);
}

Recount::Counts Recount::hear(int member, bool isSure, const Counts& told, int master) {
    if (!isOpen || isSure < isSure_) return {};
    // The first sure answer throws out all unsure ones; unsure answers after it are ignored above.
    if (isSure > std::exchange(isSure_, isSure)) missed_.clear();
    Counts& missed = missed_[member] = told;
    for (auto& [avatar, deeds] : missed) {
        if (const auto own = own_.find(avatar); own != own_.end()) deeds -= own->second;
    }
    for (const News& news : news_) {
        if (const auto row = missed.find(news.avatar); row != missed.end() && isKnownTo(member, news))
            row->second -= news.deeds;
    }
    Counts changes;
    for (const auto& [avatar, _] : missed) {
        const Deeds wanted = mostTold(avatar, master);
        // If the vote moves from 2 missed kills to 3, only 1 is returned, so no deed is added
        // twice.
        changes[avatar] = wanted - std::exchange(added_[avatar], wanted);
    }
    return changes;
}

Deeds Recount::mostTold(int avatar, int master) const {
    std::map<Deeds, int> votes;
    for (const auto& [member, missed] : missed_) {
        const auto row = missed.find(avatar);
        // Two members outvote the master alone, 4 to 3, but with one more voice he wins 5 to 4.
        if (row != missed.end()) votes[row->second] += member == master ? 3 : 2;    // the master decides a tie
    }
    Deeds best;
    int most = 0;
    for (const auto& [deeds, count] : votes) {
        // Without the master's vote a tie goes to the smallest deeds, as the map is sorted and
        // only a higher count replaces the best.
        if (count > most) most = count, best = deeds;
    }
    return best;
}

}
