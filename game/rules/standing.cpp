/*
 * Ranks a player by counting the rows with a better score, so equal scores get the same place. A
 * battle must be running when standingOf() is called.
 */
#include "game/rules/standing.h"

#include "game/core/Tess.h"
#include "game/core/gameTypes.h"
#include "game/rules/Battle.h"

#include <algorithm>

namespace tess {

int PlayerInfo::* orderOf(GameMode mode) {
    return mode == GameMode::cooperative ? &PlayerInfo::Infected : &PlayerInfo::Frags;
}

Standing standingOf(int onlineId) {
    const auto& players = Tess::BCS->playersInfo;
    if (players.empty()) return {};
    const auto found = std::ranges::find(players, onlineId, &PlayerInfo::onlineId);
    const PlayerInfo& own = found == players.end() ? players.back() : *found;
    const auto score = orderOf(Tess::BCS->gameMode);
    const auto better = std::ranges::count_if(players, [&](const PlayerInfo& row) { return row.*score > own.*score; });
    // Scores of 9, 7, 7 and 4 give both sevens place 1, shared, and the four place 3. The row
    // counts itself, hence the comparison with 1.
    return {static_cast<size_t>(better), players.size(), std::ranges::count(players, own.*score, score) > 1};
}

}
