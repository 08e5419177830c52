#pragma once

#include <map>
#include <vector>

namespace tess {

// The numbers that every client counts for each avatar.
struct Deeds {
    int kills = 0, deaths = 0, infected = 0;
    auto operator<=>(const Deeds&) const = default;
    Deeds& operator+=(const Deeds& more);
    Deeds& operator-=(const Deeds& less);
    friend Deeds operator-(Deeds from, const Deeds& less) { return from -= less; }
};

// A client that enters a running battle, or comes back into it, has missed some deeds. It asks all members. Each of them
// answers with his own counts at the question's place in the room's order, and what most of them say is true.
//
// The battle goes on until the answers come, so this class remembers the deeds since the question, and who has reported them.
class Recount {
public:
    using Counts = std::map<int, Deeds>;    // by the network id of the avatar

    bool isOpen = false;
    void ask(const Counts& own, int self);    // `self` and the other members are the numbers of players
    void reachRoom() { isInRoom_ = true; }    // the question has come back in its place of the order
    void note(int reporter, int avatar, const Deeds& news);

    // Returns the changes that bring the own counts up to date. A member who waits for answers himself isn't sure; he counts
    // only if nobody is.
    Counts hear(int member, bool isSure, const Counts& told, int master);
    size_t answers() const { return missed_.size(); }

private:
    struct News {
        int reporter, avatar;
        Deeds deeds;
        bool isAfterQuestion;
    };
    bool isKnownTo(int member, const News& news) const;
    Deeds mostTold(int avatar, int master) const;

    int self_ = 0;
    bool isInRoom_ = false, isSure_ = false;
    Counts own_;                      // when the question was sent
    std::vector<News> news_;          // since then
    std::map<int, Counts> missed_;    // by the member who says so
    Counts added_;                    // the changes so far
};

}
