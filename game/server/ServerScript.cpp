/*
 * Ties the server component into the running game and provides its clock, its statistics and the
 * waiting wheel. created() publishes the component as Tess::SS and connects the bundle library's
 * callbacks, start() sets off the presence timer and the request routine, and destroyed() sends
 * what is left. The wheel depends on waitingForAnswer, which belongs to the RequestClient base.
 */
#include "game/server/ServerScript.h"

#include "engine/base/Log.h"
#include "engine/base/Settings.h"
#include "engine/base/WallClock.h"
#include "engine/graphics/Screen.h"
#include "engine/graphics/Texture.h"
#include "engine/gui/Gui.h"
#include "engine/scene/World.h"
#include "game/core/ClientRoot.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/core/TessApp.h"
#include "game/server/GameParamsScript.h"

namespace tess {

// start() passes "ImHere" as a string, so the entry here must keep the same name. The three
// properties need accessors because their values live in `bundles`, not in this class.
void ServerScript::describe(Describe<ServerScript>& server) {
    server.property("downloadInfo", &ServerScript::downloadInfo, &ServerScript::setDownloadInfo)
        .property("assetRevision", &ServerScript::assetRevision, &ServerScript::setAssetRevision)
        .property("fatalWathdogTime", &ServerScript::fatalWathdogTime, &ServerScript::setFatalWathdogTime)
        .field("mainPhpScript", &ServerScript::mainPhpScript)
        .field("maxRetransmitCount", &ServerScript::maxRetransmitCount)
        .field("waitingTex", &ServerScript::waitingTex)
        .field("phpServer", &ServerScript::phpServer)
        .field("waitingForAnswer", &ServerScript::waitingForAnswer)
        .field("serverTime", &ServerScript::serverTime)
        .method("DownloadFailedWathdog", &ServerScript::DownloadFailedWathdog)
        .method("ImHere", &ServerScript::ImHere)
        .method("CMD_dping", &ServerScript::CMD_dping)
        .method("CMD_clearcache", &ServerScript::CMD_clearcache);
}

void ServerScript::created() {
    Tess::SS = *this;
    world().keep(object());
    // The callback captures nothing and looks at Tess::SS on each call, so it returns null while
    // there is no ServerScript.
    Tess::findLoaded = [](const std::string& name, const Type& type) {
        return Tess::SS ? Tess::SS->bundles.loadResource(name, type) : nullptr;
    };
    bundles.onFailure = [](const std::string& error, const std::string& address) {
        if (Tess::OH) Tess::OH->ServerError(Localize::file_failed, error + " " + address);
    };
    bundles.onSlowPrecache = [] {
        if (Tess::OH) Tess::OH->WarnOfSlowLoading();
    };
}

void ServerScript::start() {
    constexpr float firstPresence = 10, presencePeriod = 300;
    // The timer may start before phpServer is set; ImHere() sends nothing until then.
    invokeRepeating("ImHere", firstPresence, presencePeriod);
    startRoutine(ExecuteSheduled());
}

void ServerScript::destroyed() {
    // The message goes first, so that requests made in answer to it are still sent by sendRest().
    // Tess::SS is released last, so they can be made through it.
    Tess::SendSceneMessage("TellTheRest");
    sendRest();
    Tess::release(Tess::SS, *this);
}

void ServerScript::CMD_clearcache() {
    // This erases all stored settings, not just those of the bundles.
    settings().eraseAll();
    clearKeptBundles();
    logInfo("Cache reset");
}

void ServerScript::Configure() { logInfo("PHP: " + phpServer); }
int ServerScript::serverId() const { return Tess::GPS->playerId; }

int ServerScript::UnixTime() { return static_cast<int>(utcSeconds()); }
// With serverTime 1000, serverLocalTime 20 and realTime() 50, the result is 1030. The sum is a
// double, as a float can't hold present Unix seconds exactly.
int ServerScript::GetUTC() const { return static_cast<int>(serverTime + realTime() - serverLocalTime); }

void ServerScript::SendStat(const std::string& event) const {
    if (sendStat) TessAnalytics::SendStat(event);
}
void ServerScript::SendStatCount(const std::string& event, int count) const {
    if (sendStat) TessAnalytics::SendStatCount(event, count);
}

void ServerScript::gui() {
    // The test for an empty waitingTex also keeps the remainder below from dividing by zero.
    if (!waitingForAnswer || waitingTex.empty() || (Tess::OH && Tess::OH->hasFailed())) return;
    constexpr float size = 64, picturesASecond = 10;
    gui::setDepth(-10);
    // At gameTime() 2.57 with 8 pictures, 25 % 8 selects picture 1.
    const size_t picture = static_cast<size_t>(gameTime() * picturesASecond) % waitingTex.size();
    const float belowTheBar = 0.13f * static_cast<float>(screen().height());
    gui::picture({static_cast<float>(screen().width()) - size, belowTheBar, size, size}, waitingTex[picture]);
}

}
