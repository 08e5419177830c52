#pragma once

#include "services/gameserver/Account.h"

namespace tess {

// Limits the results that a game can report to those for which there was time to play. Each kind of report has an allowance
// of seconds, which grows with time. Results that had to wait for the server still fit in.
class PlayTime {
public:
    // A new account begins with `first` seconds. The allowance never exceeds `most`.
    PlayTime(const Account& account, std::string_view what, int64_t first, int64_t most, int64_t now);
    int64_t left() const;
    bool take(int64_t seconds);    // false when the allowance is smaller

private:
    Database& database_;
    const int64_t account_;
    const std::string what_;
    const int64_t most_, now_;
    int64_t fullAt_;    // time at which the allowance reaches `most`
};

}
