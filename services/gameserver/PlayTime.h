#pragma once

#include "services/gameserver/Account.h"

namespace tess {

// What a game reports of its play takes time to play. So each kind of report has an allowance of seconds that time fills:
// more than that can't have been played, and what had to wait for the server still counts.
class PlayTime {
public:
    // A new account begins with `first` seconds and saves up to `most`.
    PlayTime(const Account& account, std::string_view what, int64_t first, int64_t most, int64_t now);
    int64_t left() const;
    bool take(int64_t seconds);    // false when there are fewer

private:
    Database& database_;
    const int64_t account_;
    const std::string what_;
    const int64_t most_, now_;
    int64_t fullAt_;    // when the allowance is full again
};

}
