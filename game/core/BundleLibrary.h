#pragma once

#include "engine/assets/Bundle.h"
#include "engine/net/HttpClient.h"

#include <functional>
#include <string>
#include <unordered_map>
#include <vector>

namespace tess {

using AsyncCallback = std::function<void()>;
using ServerCallback = std::function<void(const std::string& answer)>;

// A bundle of the list. Unless it is a package, it holds a template of the same name: its pack, which stays once made.
struct DownloadInfo {
    std::string name;
    std::string path;    // path of the file below the asset folder
    int assetRevision = 0;
    std::string tag;
    bool isPackage = false;          // the bundle holds loose assets, looked up by name
    bool isAsyncDownload = false;    // the bundle is fetched only when require() names it
    int bytesTotal = 0;

    Asset<Bundle> ab;    // kept when the pack is unloaded
    Transfer download;
    bool ready = false;
    std::vector<AsyncCallback> cb;

    static void describe(Describe<DownloadInfo>& info);
};

// Fetches the bundles of the list, makes their packs, and finds assets in them. Its routines run on the component that owns
// the library.
class BundleLibrary {
public:
    explicit BundleLibrary(Component& owner) : owner_(owner) {}

    List<DownloadInfo> downloadInfo;
    int assetRevision = 0;
    float fatalWathdogTime = 300;
    List<std::string> assetPaths;    // candidate hosts, used only by the probe of the fastest one
    std::function<void(const std::string& error, const std::string& address)> onFailure;
    std::function<void()> onSlowPrecache;

    // Takes the first bundle of the list whose name begins with `name`. The callback runs when the bundle is ready.
    void require(const std::string& name, AsyncCallback done = {});
    void requireByTag(const std::string& tag);
    void DownloadGameData(bool precache, AsyncCallback done = {});
    void downloadMap(const std::string& name, ServerCallback done = {});
    void downloadMapBytes(const std::string& name, ServerCallback done = {});
    const Bytes* mapBytes() const;

    DownloadInfo* findMapInfo(const std::string& sceneName);
    Asset<Resource> loadResource(const std::string& fullpath, const Type& type);
    Asset<Template> FindAsset(const std::string& prefix, int index);
    template<class T>
    Asset<T> LoadAsset(const std::string& path) {
        for (DownloadInfo& info : downloadInfo) {
            if (info.ab && info.ab->contains(path)) return info.ab->load<T>(path);
        }
        return {};
    }
    void Unload(const std::string& name);
    void ClearCache() { cache_.clear(); }
    void SortAssets();

    bool isPending() const;
    bool loadingMap() const { return loadingMap_; }
    struct LoadingProgressInfo {
        float pp = 0;
        int bytesNow = 0, bytesTotal = 0;    // KiB
    };
    LoadingProgressInfo LoadingProgress() const;

    static std::string assetPath();    // ends with a slash
    static constexpr const char* extension = ".bundle";

    void DownloadFailedWathdog();

private:
    DownloadInfo* match(const std::string& name);
    void start(DownloadInfo& info);
    bool hasPack(const DownloadInfo& info) const;
    Routine downloadAsset(size_t index);
    Routine downloadStartSet(AsyncCallback done);
    Routine precache(AsyncCallback done);
    Routine probeUrl();
    Routine fetchMap(std::string name, ServerCallback done);
    Routine fetchMapBytes(std::string name, ServerCallback done);
    void unpack(DownloadInfo& info, const std::string& address);

    Component& owner_;
    std::vector<size_t> pending_;    // indices into downloadInfo
    std::unordered_map<std::string, Asset<Resource>> cache_;
    Asset<Bundle> loadedMap_;
    Transfer mapDownload_;
    bool loadingMap_ = false;
    bool gameDataDownloaded_ = false;
    bool isProbed_ = false;
    size_t assetPathIndex_ = 0;
};

}
