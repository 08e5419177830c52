#include "game/player/BotPlayer.h"

#include "engine/base/Log.h"

namespace tess {

std::string BotPlayer::nameOf(const NetworkView& view) { return std::string(prefix) + std::to_string(view.id); }

BotPlayer::BotPlayer(const NetworkView& view) : NetworkPlayer(nameOf(view)), realOwner(view.player()) {
    if (!realOwner) logError("realOwner is NULL");
    // [team, properties]
    auto given = view.data.as<std::vector<Value>>({});
    if (given.size() > 1) properties = given[1].as<Table>({});
}

}
