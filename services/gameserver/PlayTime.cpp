#include "services/gameserver/PlayTime.h"

#include <algorithm>

namespace tess {

PlayTime::PlayTime(const Account& account, std::string_view what, int64_t first, int64_t most, int64_t now)
    : database_(account.database()),
      account_(account.id()),
      what_(what),
      most_(most),
      now_(now),
      fullAt_(database_.number("SELECT fullAt FROM playTimes WHERE account = ?1 AND what = ?2", account_, what_)
                  .value_or(account.get(Entry::registered) + most - first)) {
    if (fullAt_ > now_ + most_) fullAt_ = now_;    // the clock was set back
}

int64_t PlayTime::left() const { return std::clamp<int64_t>(most_ - (fullAt_ - now_), 0, most_); }

bool PlayTime::take(int64_t seconds) {
    if (seconds > left()) return false;
    fullAt_ = std::max(fullAt_, now_) + seconds;
    database_.run("INSERT OR REPLACE INTO playTimes (account, what, fullAt) VALUES (?1, ?2, ?3)", account_, what_, fullAt_);
    return true;
}

}
