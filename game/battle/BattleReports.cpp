#include "game/battle/BattleReports.h"

#include "engine/app/device.h"
#include "engine/base/Log.h"
#include "engine/base/Settings.h"
#include "engine/base/format.h"
#include "engine/graphics/drawing.h"
#include "engine/net/Realtime.h"
#include "game/core/ClientRoot.h"
#include "game/core/Tess.h"
#include "game/core/serverCodes.h"
#include "game/rules/Battle.h"
#include "game/server/ServerScript.h"

namespace tess {

namespace {

constexpr float measuringTime = 120;                   // seconds
constexpr const char* reportedQuality = "FPSStats";    // setting: the quality level of the last report

}

void BattleReports::describe(Describe<BattleReports>& reports) { reports.method("FPSStats", &BattleReports::FPSStats); }

void BattleReports::created() { realtime().listeners.add(*this); }
void BattleReports::destroyed() { realtime().listeners.remove(*this); }

// The frame rate is reported once for each quality level.
void BattleReports::battleBegan() {
    if (!Tess::OH || settings().getInt(reportedQuality, -1) == qualityLevel()) return;
    Tess::OH->ResetFPS();
    invoke("FPSStats", measuringTime);
}

void BattleReports::FPSStats() {
    const int fps = Tess::OH->GetFPS(), quality = qualityLevel();
    const std::string model = deviceModel();
    logInfo(formatText("FPSStats '{0}/{1}' {2}", model, quality, fps));
    if (Tess::SS) Tess::SS->Request(requests::noteFrames(fps, quality, model));
    settings().set(reportedQuality, quality);
}

void BattleReports::connectionFailed(int cause) {
    if (cause != static_cast<int>(ConnectionEnd::closedByServer) || !Tess::SS) return;
    logError("Connection fail");
    std::string players;
    for (const PlayerInfo& row : get<Battle>()->playersInfo) players += '!' + GetServerCode(row.serverId, 8);
    const std::string room = Tess::OH && Tess::OH->tempMap ? Tess::OH->tempMap->roomName : "";
    Tess::SS->Request(requests::noteLostRoom(room, players));
    send("CMD_plist");
}

}
