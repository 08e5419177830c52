#include "game/rules/PlayersTable.h"

#include "game/core/shownName.h"

#include "engine/graphics/TextLayout.h"
#include "engine/scene/World.h"
#include "game/rules/Pawn.h"

#include <algorithm>

namespace tess {

Ref<Pawn> PlayerInfo::avatar() const { return pp ? pp->avatar.as<Pawn>() : nullptr; }

Ref<PlayerScript> PlayersTable::FindPlayerById(int id) const {
    auto row = std::ranges::find(playersInfo, id, &PlayerInfo::onlineId);
    return row == playersInfo.end() ? nullptr : row->ps;
}

void PlayersTable::list(const std::vector<Ref<NetworkPlayer>>& players) {
    playersInfo.assign(players.size(), {});
    for (size_t i = 0; i < players.size(); ++i) playersInfo[i].pp = players[i];
    for (const Ref<Object>& object : world().tagged("Player")) {
        Ref<Pawn> avatar = object->get<Pawn>();
        if (Ref<NetworkPlayer> player = avatar ? avatar->player() : nullptr) player->avatar = avatar;
    }
    currentNumPlayers = static_cast<int>(players.size());
    currentNumDeadPlayers = static_cast<int>(std::ranges::count_if(playersInfo, [](const PlayerInfo& row) {
        Ref<Pawn> avatar = row.avatar();
        return !avatar || avatar->presence() != Presence::living;
    }));
}

void PlayersTable::refresh(int PlayerInfo::* order) {
    playersInTeam.assign(8, 0);
    for (PlayerInfo& row : playersInfo) {
        const Ref<Pawn> avatar = row.avatar();
        const bool hasLeft = !avatar && row.onlineId >= 0;
        if (!row.pp || hasLeft) continue;    // the row keeps its last values
        row.Name = strip(shownName(row.pp->properties));
        row.UID = strip(row.pp->nickname);
        row.Team = row.pp->properties["t"].as<int>(-1);
        row.ps = nullptr;
        if (avatar) avatar->tell(row);
        if (row.Team >= 0 && row.Team < 8) ++playersInTeam[static_cast<size_t>(row.Team)];
    }
    std::ranges::sort(playersInfo, std::greater(), order);
    playersRIP = world().tagged("PlayerRIP");
}

PlayersTable::Count PlayersTable::count() const {
    Count count;
    for (const PlayerInfo& row : playersInfo) {
        Ref<Pawn> avatar = row.avatar();
        const Presence presence = avatar ? avatar->presence() : Presence::lost;
        if (presence == Presence::lost) continue;
        ++count.playing;
        if (presence == Presence::escaped) ++count.escaped;
        if (avatar->team < 0 || avatar->team >= 4) continue;
        if (presence == Presence::living) ++count.living[static_cast<size_t>(avatar->team)];
        if (presence == Presence::dead) ++count.dead[static_cast<size_t>(avatar->team)];
    }
    return count;
}

bool PlayersTable::mayComeBack(int team) const {
    return std::ranges::any_of(playersInfo, [&](const PlayerInfo& row) {
        const Ref<Pawn> avatar = row.avatar();
        return avatar && (team < 0 || avatar->team == team) && !avatar->dead && avatar->presence() == Presence::lost;
    });
}

std::vector<Vector3> PlayersTable::placesOfLiving() const {
    std::vector<Vector3> places;
    for (const PlayerInfo& row : playersInfo) {
        Ref<Pawn> avatar = row.avatar();
        if (avatar && avatar->presence() == Presence::living) places.push_back(avatar->transform().position());
    }
    return places;
}

}
