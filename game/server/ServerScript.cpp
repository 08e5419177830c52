#include "game/server/ServerScript.h"

#include "engine/base/Log.h"
#include "engine/base/Settings.h"
#include "engine/scene/World.h"
#include "game/core/Tess.h"

namespace tess {

void ServerScript::describe(Describe<ServerScript>& server) {
    server.property("downloadInfo", &ServerScript::downloadInfo, &ServerScript::setDownloadInfo)
        .property("assetRevision", &ServerScript::assetRevision, &ServerScript::setAssetRevision)
        .property("fatalWathdogTime", &ServerScript::fatalWathdogTime, &ServerScript::setFatalWathdogTime)
        .method("DownloadFailedWathdog", &ServerScript::DownloadFailedWathdog)
        .method("CMD_clearcache", &ServerScript::CMD_clearcache);
}

void ServerScript::created() {
    Tess::SS = *this;
    world().keep(object());
}

void ServerScript::destroyed() { Tess::release(Tess::SS, *this); }

void ServerScript::CMD_clearcache() {
    settings().eraseAll();
    clearKeptBundles();
    logInfo("Cache reset");
}

}
