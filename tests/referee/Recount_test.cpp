#include "game/referee/Recount.h"

#include <gtest/gtest.h>

#include <deque>
#include <optional>
#include <random>

using namespace tess;

namespace {

constexpr int members = 5, asker = 0, master = 1, liar = 2;

// A room whose members kill each other. Each counts the deaths of his own avatar at once, and the room hears of them later.
class Room {
public:
    explicit Room(int seed) : dice_(seed) {
        for (Member& member : members_) member.counts = {{0, {}}, {1, {}}, {2, {}}, {3, {}}, {4, {}}};
        for (auto& [_, deeds] : members_[asker].counts) deeds = {any(9), any(9)};    // as he remembers them
    }
    void play(int steps) {
        for (; steps > 0; --steps) {
            const int member = any(members);
            any(3) == 0 ? send(member, {member, any(members)}) : any(2) ? pass(member) : hear(member);
        }
    }
    void ask() {
        recount_.ask(members_[asker].counts, asker);
        send(asker, {asker, -1});
    }
    void finish() {
        for (int round = 0; round < 3; ++round) {
            for (int member = 0; member < members; ++member) {
                while (!members_[member].sent.empty()) pass(member);
            }
            for (int member = 0; member < members; ++member) {
                while (members_[member].heard < order_.size()) hear(member);
            }
        }
    }
    const Recount::Counts& counts(int member) const { return members_[member].counts; }

private:
    struct Event {
        int sender, killer;    // −1: the question
        std::optional<Recount::Counts> answer{};
    };
    struct Member {
        Recount::Counts counts;
        std::deque<Event> sent;
        size_t heard = 0;
    };
    int any(int count) { return static_cast<int>(dice_() % static_cast<unsigned>(count)); }
    void send(int member, const Event& event) {
        if (event.killer >= 0 && !event.answer) count(member, event);
        members_[member].sent.push_back(event);
    }
    void pass(int member) {
        std::deque<Event>& sent = members_[member].sent;
        if (sent.empty()) return;
        order_.push_back(sent.front());
        sent.pop_front();
    }
    void hear(int member) {
        if (members_[member].heard == order_.size()) return;
        const Event event = order_[members_[member].heard++];
        if (event.answer) {
            if (member != asker) return;
            for (const auto& [avatar, missed] : recount_.hear(event.sender, true, *event.answer, master))
                members_[asker].counts[avatar] += missed;
        } else if (event.killer < 0) {
            if (member == asker) return recount_.reachRoom();
            Recount::Counts told = members_[member].counts;
            if (member == liar) told[liar] = {500, 0};
            send(member, {member, 0, told});
        } else if (event.sender != member) {
            count(member, event);
        }
    }
    void count(int member, const Event& death) {
        const Deeds died{.deaths = 1}, killed{.kills = 1};
        members_[member].counts[death.sender] += died;
        members_[member].counts[death.killer] += killed;
        if (member != asker) return;
        recount_.note(death.sender, death.sender, died);
        recount_.note(death.sender, death.killer, killed);
    }

    std::mt19937 dice_;
    Member members_[members];
    std::vector<Event> order_;
    Recount recount_;
};

}

TEST(Recount, WhoeverComesBackCountsWhatTheOthersCount) {
    for (int seed = 0; seed < 300; ++seed) {
        Room room(seed);
        room.play(seed);
        room.ask();
        room.play(100);
        room.finish();
        ASSERT_EQ(room.counts(asker), room.counts(master)) << seed;
    }
}

TEST(Recount, TheWordOfTheSureOutweighsTheOthers) {
    const Recount::Counts none{{7, {}}}, five{{7, {5}}}, nine{{7, {9}}};
    Recount recount;
    recount.ask(none, asker);
    EXPECT_EQ(recount.hear(2, false, nine, master), nine) << "better than nothing";
    EXPECT_EQ(recount.hear(3, true, five, master), (Recount::Counts{{7, {-4}}}));
    EXPECT_EQ(recount.hear(4, false, nine, master), Recount::Counts());
    EXPECT_EQ(recount.hear(master, true, nine, master), (Recount::Counts{{7, {4}}})) << "the master decides a tie";
}
