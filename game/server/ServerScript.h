#pragma once

#include "engine/scene/Component.h"
#include "game/core/BundleLibrary.h"

namespace tess {

// The persistent client of the game's own servers: asset bundles, and requests to the game server.
class ServerScript : public Component {
    COMPONENT(ServerScript, Component)

public:
    BundleLibrary bundles{*this};

    void require(const std::string& name, AsyncCallback done = {}) { bundles.require(name, std::move(done)); }
    void requireByTag(const std::string& tag) { bundles.requireByTag(tag); }
    void requireResource(const std::string& path, AsyncCallback done = {}) { require(path.substr(0, path.find('/')), std::move(done)); }
    bool isPending() const { return bundles.isPending(); }
    bool isDownloading() const { return bundles.isPending(); }
    bool loadingMap() const { return bundles.loadingMap(); }

    void CMD_clearcache();

protected:
    void created() override;
    void destroyed() override;

private:
    const List<DownloadInfo>& downloadInfo() const { return bundles.downloadInfo; }
    void setDownloadInfo(List<DownloadInfo> list) { bundles.downloadInfo = std::move(list); }
    int assetRevision() const { return bundles.assetRevision; }
    void setAssetRevision(int revision) { bundles.assetRevision = revision; }
    float fatalWathdogTime() const { return bundles.fatalWathdogTime; }
    void setFatalWathdogTime(float time) { bundles.fatalWathdogTime = time; }
    void DownloadFailedWathdog() { bundles.DownloadFailedWathdog(); }
};

}
