#include "game/battle/BattleCommands.h"

#include "engine/base/Log.h"
#include "engine/base/format.h"
#include "engine/input/Input.h"
#include "engine/net/Realtime.h"
#include "game/battle/BattleControllerScript.h"
#include "game/net/NetworkObjectScript.h"
#include "game/player/PlayerScript.h"

namespace tess {

void BattleCommands::describe(Describe<BattleCommands>& commands) {
    commands.method("CMD_mastername", &BattleCommands::CMD_mastername)
        .method("CMD_gametime", &BattleCommands::CMD_gametime)
        .method("CMD_plist", &BattleCommands::CMD_plist)
        .method("CMD_kick", &BattleCommands::CMD_kick)
        .method("CMD_ban", &BattleCommands::CMD_ban);
}

void BattleCommands::CMD_mastername() {
    const Ref<NetworkRoom> room = realtime().room();
    const Ref<PlayerScript> master = room ? get<BattleControllerScript>()->FindPlayerByPP(room->master()) : nullptr;
    if (master) logInfo(master->playerName);
}

void BattleCommands::CMD_gametime() {
    const Ref<Battle> battle = get<Battle>();
    logInfo(formatText("{0} {1}", battle->gameStartTime, battle->gameEndTime));
}

void BattleCommands::CMD_plist() {
    std::string list = "=======================\r\n";
    for (const PlayerInfo& row : get<Battle>()->playersInfo)
        list += formatText("{0:X} {1} {2}\r\n", row.serverId, row.UID, row.Name);
    input::setClipboard(list);
    logInfo(list);
}

void BattleCommands::CMD_kick(const List<std::string>& words) {
    if (const Ref<NetworkObjectScript> hub = get<Battle>()->NO) hub->KickPlayer(words[1]);
}

void BattleCommands::CMD_ban(const List<std::string>& words) {
    if (const Ref<NetworkObjectScript> hub = get<Battle>()->NO) hub->BanPlayer(words[1]);
}

}
