#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <mutex>
#include <string>
#include <vector>

namespace tess {

// Which accounts are members of a room, and which were until a minute ago. The relay writes it down; any thread may ask.
class Attendance {
public:
    struct Stay {
        int64_t account = 0;
        double seconds = 0;    // that the account has been a member, all its stays in this room together
        double gone = 0;       // seconds since it left; 0 while it is a member
    };
    struct Visit {
        std::string room;           // the first digit of the name is the game type
        std::vector<Stay> stays;    // of all members, in the order in which they came
    };
    // The rooms of an account. It is a member of one at most, which comes first; the others follow from the last to the first.
    std::vector<Visit> of(int64_t account) const;

    explicit Attendance(std::function<double()> clock) : clock_(std::move(clock)) {}
    int64_t numberOfNewRoom() { return ++lastRoom_; }
    void enter(int64_t room, const std::string& name, int64_t account);
    void leave(int64_t room, int64_t account);
    void forgetOld();

private:
    // The results of a battle may wait for the server, so a stay is remembered for longer than the minute.
    static constexpr double keptFor = 120;    // seconds

    struct Entry {
        int64_t account;
        double since;     // the last time it entered
        double before;    // seconds of earlier stays
        double left;      // 0 while it is a member
    };
    struct Room {
        std::string name;
        std::vector<Entry> entries;
    };

    const std::function<double()> clock_;    // in seconds
    mutable std::mutex mutex_;
    std::map<int64_t, Room> rooms_;
    int64_t lastRoom_ = 0;
};

}
