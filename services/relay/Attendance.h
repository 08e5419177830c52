#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <mutex>
#include <string>
#include <vector>

namespace tess {

// Remembers the members of all rooms, also for some minutes after they have left. The relay writes it, and any thread may ask.
class Attendance {
public:
    struct Stay {
        int64_t account = 0;
        double seconds = 0;    // as a member of this room, over all stays
        double gone = 0;       // seconds since the account left; 0 for a present member
    };
    struct Visit {
        std::string room;           // its name, which begins with the game type
        std::vector<Stay> stays;    // one for each account, in the order of their first entry
    };
    // The rooms that an account has been in, the latest first. An account is a member of one room at most.
    std::vector<Visit> of(int64_t account) const;

    explicit Attendance(std::function<double()> clock) : clock_(std::move(clock)) {}
    int64_t numberOfNewRoom() { return ++lastRoom_; }
    void enter(int64_t room, const std::string& name, int64_t account);
    void leave(int64_t room, int64_t account);
    void forgetOld();

private:
    // A clan may leave a war at its beginning. The others fight on for ten minutes, and their report may have to wait.
    static constexpr double keptFor = 900;    // seconds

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
