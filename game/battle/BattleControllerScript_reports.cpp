#include "engine/app/device.h"
#include "engine/base/Log.h"
#include "engine/base/Settings.h"
#include "engine/base/format.h"
#include "engine/graphics/drawing.h"
#include "engine/input/Input.h"
#include "engine/net/Realtime.h"
#include "game/battle/BattleControllerScript.h"
#include "game/core/ClientRoot.h"
#include "game/core/Tess.h"
#include "game/core/serverCodes.h"
#include "game/player/PlayerScript.h"
#include "game/server/ServerScript.h"

// Reports to the game server about slow battles, and the console's commands about this battle.
namespace tess {

namespace {

constexpr float measuringTime = 120;    // seconds
const char* const reportedQuality = "FPSStats";

}

// Measures once for each quality setting.
void BattleControllerScript::measureFrames() {
    if (!Tess::OH || settings().getInt(reportedQuality, -1) == qualityLevel()) return;
    Tess::OH->ResetFPS();
    invoke("FPSStats", measuringTime);
}

void BattleControllerScript::FPSStats() {
    const int fps = Tess::OH->GetFPS(), quality = qualityLevel();
    const std::string model = deviceModel();
    logInfo(formatText("FPSStats '{0}/{1}' {2}", model, quality, fps));
    if (Tess::SS) Tess::SS->Request(requests::noteFrames(fps, quality, model));
    settings().set(reportedQuality, quality);
}

void BattleControllerScript::connectionFailed(int cause) {
    if (cause != static_cast<int>(ConnectionEnd::closedByServer) || !Tess::SS) return;
    logError("Connection fail");
    std::string players;
    for (const PlayerInfo& row : playersInfo) players += '!' + GetServerCode(row.serverId, 8);
    const std::string room = Tess::OH && Tess::OH->tempMap ? Tess::OH->tempMap->roomName : "";
    Tess::SS->Request(requests::noteLostRoom(room, players));
    CMD_plist();
}

void BattleControllerScript::CMD_mastername() {
    Ref<NetworkRoom> room = realtime().room();
    if (Ref<PlayerScript> master = room ? FindPlayerByPP(room->master()) : nullptr) logInfo(master->playerName);
}

void BattleControllerScript::CMD_gametime() { logInfo(formatText("{0} {1}", gameStartTime, gameEndTime)); }

void BattleControllerScript::CMD_plist() {
    std::string list = "=======================\r\n";
    for (const PlayerInfo& row : playersInfo) list += formatText("{0:X} {1} {2}\r\n", row.serverId, row.UID, row.Name);
    input::setClipboard(list);
    logInfo(list);
}

}
