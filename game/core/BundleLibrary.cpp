#include "game/core/BundleLibrary.h"

#include "engine/base/Log.h"
#include "engine/base/WallClock.h"
#include "engine/scene/Template.h"
#include "engine/scene/World.h"
#include "game/core/DataUtils.h"
#include "game/core/Tess.h"
#include "game/core/TessApp.h"

#include <algorithm>

namespace tess {

namespace {

constexpr std::string_view fileScheme = "file://";

// A large file may take any time, but a dead line is given up and the file asked for again.
const TransferOptions patiently{.headers = {{"Idempotency-Key", "file"}}, .limits = {.connect = 60, .silence = 30}};

std::string lowered(std::string text) {
    std::transform(text.begin(), text.end(), text.begin(), [](unsigned char letter) { return std::tolower(letter); });
    return text;
}

// A local bundle is read directly from its file; any other is fetched as a whole over the network.
bool isLocal(const std::string& address) { return address.starts_with(fileScheme); }
Asset<Bundle> openLocal(const std::string& address) { return Bundle::open(address.substr(fileScheme.size())); }
Asset<Bundle> openFetched(const Transfer& transfer) { return Bundle::open(transfer.data()); }

}

void DownloadInfo::describe(Describe<DownloadInfo>& info) {
    info.field("name", &DownloadInfo::name)
        .field("path", &DownloadInfo::path)
        .field("assetRevision", &DownloadInfo::assetRevision)
        .field("tag", &DownloadInfo::tag)
        .field("isPackage", &DownloadInfo::isPackage)
        .field("isAsyncDownload", &DownloadInfo::isAsyncDownload)
        .field("bytesTotal", &DownloadInfo::bytesTotal);
}

std::string BundleLibrary::assetPath() {
    std::string path = assetFolder() + "/";
    return path.find("://") == std::string::npos ? std::string(fileScheme) + path : path;
}

DownloadInfo* BundleLibrary::match(const std::string& name) {
    auto found = std::find_if(downloadInfo.begin(), downloadInfo.end(),
                              [&](const auto& info) { return info.name.starts_with(name); });
    return found == downloadInfo.end() ? nullptr : &*found;
}

DownloadInfo* BundleLibrary::findMapInfo(const std::string& sceneName) {
    auto found =
        std::find_if(downloadInfo.begin(), downloadInfo.end(), [&](const auto& info) { return info.name == sceneName; });
    return found == downloadInfo.end() ? nullptr : &*found;
}

// Fetching

void BundleLibrary::require(const std::string& name, AsyncCallback done) {
    DownloadInfo* info = match(name);
    if (!info) return;
    if (info->ready) {
        if (done) done();
        return;
    }
    if (done) info->cb.push_back(std::move(done));
    start(*info);
}

void BundleLibrary::requireByTag(const std::string& tag) {
    for (DownloadInfo& info : downloadInfo) {
        if (info.tag != tag) continue;
        start(info);
        return;
    }
}

void BundleLibrary::start(DownloadInfo& info) {
    size_t index = &info - downloadInfo.data();
    if (std::find(pending_.begin(), pending_.end(), index) != pending_.end()) return;
    pending_.push_back(index);
    owner_.startRoutine(downloadAsset(index));
}

// Packs stay when the list is emptied at a logout. So the next login finds the pack and uses it again.
bool BundleLibrary::hasPack(const DownloadInfo& info) const {
    for (const Ref<Object>& object : world().topLevel()) {
        if (object->name() == info.name + "(copy)" && !object->markedForRemoval()) return true;
    }
    return false;
}

void BundleLibrary::unpack(DownloadInfo& info, const std::string& address) {
    if (!info.ab) info.ab = isLocal(address) ? openLocal(address) : openFetched(info.download);
    if (info.isPackage) return;
    Asset<Template> pack = info.ab->load<Template>(info.name);
    if (!pack) throw std::runtime_error("the bundle " + info.name + " has no template of its name");
    world().keep(copy(pack));
}

Routine BundleLibrary::downloadAsset(size_t index) {
    auto info = [this, index]() -> DownloadInfo& { return downloadInfo[index]; };
    if (!info().isPackage && hasPack(info())) {
        logInfo("skip " + info().name);
    } else {
        const std::string address = assetPath() + info().path;
        std::string error;
        if (!info().ab) {
            logInfo("load " + info().name + " from " + address);
            if (!isLocal(address)) {
                info().download = http().get(address, patiently);
                co_await info().download;
                error = info().download.error();
            }
            co_await nextFrame();
        }
        try {
            if (error.empty()) unpack(info(), address);
        } catch (const std::exception& failure) {
            error = failure.what();
        }
        if (!error.empty()) {
            onFailure(error, address);
            co_return;
        }
    }
    info().download.release();
    info().download = {};
    co_await nextFrame();
    std::erase(pending_, index);
    logInfo("end load " + info().name + " from " + info().path);
    info().ready = true;
    for (const AsyncCallback& done : std::exchange(info().cb, {})) {
        try {
            done();
        } catch (const std::exception& error) {
            logException("who waited for " + info().name, error);
        }
    }
    co_await seconds(0.2f);
    world().broadcast("onAssetsLoaded", 0);
}

void BundleLibrary::DownloadGameData(bool allFirst, AsyncCallback done) {
    if (gameDataDownloaded_) return;
    owner_.startRoutine(allFirst ? precache(std::move(done)) : downloadStartSet(std::move(done)));
}

Routine BundleLibrary::downloadStartSet(AsyncCallback done) {
    for (size_t i = 0; i < downloadInfo.size(); ++i) {
        if (!downloadInfo[i].isAsyncDownload && !downloadInfo[i].ready) start(downloadInfo[i]);
    }
    while (isPending()) co_await seconds(0.2f);
    gameDataDownloaded_ = true;
    if (done) done();
}

// Loads all bundles into memory one after the other, without making their packs.
Routine BundleLibrary::precache(AsyncCallback done) {
    TessAnalytics::SendStat("PrecacheStart", {{"url", assetPath()}});
    owner_.invoke("DownloadFailedWathdog", fatalWathdogTime);
    int64_t began = milliseconds();
    logInfo("[1]");
    logInfo("[1.1]");
    co_await owner_.startRoutine(probeUrl());
    logInfo("[1.1+]");
    for (size_t i = 0; i < downloadInfo.size(); ++i) {
        if (downloadInfo[i].ab) continue;
        std::string address = assetPath() + downloadInfo[i].path;
        logInfo("[1.2] " + address);
        Transfer transfer = http().get(address, patiently);
        downloadInfo[i].download = transfer;
        co_await transfer;
        logInfo("[1.2+]");
        if (transfer.ok())
            downloadInfo[i].ab = openFetched(transfer);
        else
            logError(transfer.error());
        transfer.release();
        downloadInfo[i].download = {};
    }
    logInfo("[1.4]");
    logInfo("[1.5]");
    if (done) done();
    TessAnalytics::SendStat("PrecacheEnd", {{"url", assetPath()}, {"t", static_cast<int>((milliseconds() - began) / 1000)}});
    owner_.cancel("DownloadFailedWathdog");
    logInfo("[1.6]");
}

void BundleLibrary::DownloadFailedWathdog() {
    TessAnalytics::SendStat("PrecacheFailedWathdog");
    if (onSlowPrecache) onSlowPrecache();
}

Routine BundleLibrary::probeUrl() {
    if (isProbed_) co_return;
    if (assetPathIndex_ < assetPaths.size() && !downloadInfo.empty()) {
        Transfer probe = http().head(assetPath() + "/" + downloadInfo[0].path);
        co_await probe;
        if (!probe.ok() && assetPathIndex_ + 1 < assetPaths.size()) {
            logError("Fallback url " + std::to_string(probe.status()) + " " + assetPath());
            TessAnalytics::SendStat("fallback", {{"url", assetPath()}});
            ++assetPathIndex_;
        }
    }
    isProbed_ = true;
}

// Maps

void BundleLibrary::downloadMap(const std::string& name, ServerCallback done) {
    loadedMap_ = {};    // the level that is still shown keeps its own reference to the old bundle
    loadingMap_ = true;
    owner_.startRoutine(fetchMap(name, std::move(done)));
}

Routine BundleLibrary::fetchMap(std::string name, ServerCallback done) {
    std::string address = assetPath() + lowered(name) + extension;
    logInfo("load map " + name + " from " + address);
    std::string error;
    if (!isLocal(address)) {
        mapDownload_ = http().get(address, patiently);
        co_await mapDownload_;
        error = mapDownload_.error();
    }
    try {
        if (error.empty()) {
            Asset<Bundle> map = isLocal(address) ? openLocal(address) : openFetched(mapDownload_);
            map->check();
            loadedMap_ = map;
        }
    } catch (const std::exception& failure) {
        error = failure.what();
    }
    mapDownload_.release();
    mapDownload_ = {};
    if (!error.empty()) {
        onFailure(error, address);
        co_return;
    }
    loadingMap_ = false;
    if (done) done("ok");
}

void BundleLibrary::downloadMapBytes(const std::string& name, ServerCallback done) {
    loadingMap_ = true;
    owner_.startRoutine(fetchMapBytes(name, std::move(done)));
}

Routine BundleLibrary::fetchMapBytes(std::string name, ServerCallback done) {
    std::string address = assetPath() + name + ".bytes";
    if (DownloadInfo* info = findMapInfo(name); info && !isLocal(address))
        address += "?r=" + std::to_string(info->assetRevision);
    logInfo("load map " + name + " from " + address);
    mapDownload_ = http().get(address, patiently);
    co_await mapDownload_;
    if (!mapDownload_.ok()) {
        onFailure(mapDownload_.error(), address);
        co_return;
    }
    loadingMap_ = false;
    if (done) done("ok");
}

const Bytes* BundleLibrary::mapBytes() const { return mapDownload_ && mapDownload_.ok() ? &mapDownload_.data() : nullptr; }

// Looking things up

Asset<Resource> BundleLibrary::loadResource(const std::string& fullpath, const Type& type) {
    if (auto known = cache_.find(fullpath); known != cache_.end()) return known->second;
    size_t slash = fullpath.find('/');
    std::string bundle = fullpath.substr(0, slash),
                asset = slash == std::string::npos ? fullpath : fullpath.substr(slash + 1);
    for (DownloadInfo& info : downloadInfo) {
        if (!info.ready || !info.isPackage || info.name.find(bundle) == std::string::npos) continue;
        Asset<Resource> found = info.ab->load(asset, type);
        if (found) cache_[fullpath] = found;
        return found;
    }
    return {};
}

Asset<Template> BundleLibrary::FindAsset(const std::string& prefix, int index) {
    for (DownloadInfo& info : downloadInfo) {
        if (!info.ready || !info.isPackage) continue;
        if (Asset<Template> found = info.ab->load<Template>(prefix + std::to_string(index))) return found;
    }
    return {};
}

void BundleLibrary::Unload(const std::string& name) {
    DownloadInfo* info = match(name);
    if (info && info->ready) info->ready = false;
}

void BundleLibrary::SortAssets() {
    auto before = [](const DownloadInfo& a, const DownloadInfo& b) {
        return DataUtils::IntParseFast(a.name) < DataUtils::IntParseFast(b.name);
    };
    // An insertion sort keeps the order of equal entries. The standard library's stable_sort() brings a warning about itself.
    auto begin = downloadInfo.begin();
    for (auto next = begin; next != downloadInfo.end(); ++next)
        std::rotate(std::upper_bound(begin, next, *next, before), next, next + 1);
}

bool BundleLibrary::isPending() const {
    return std::any_of(pending_.begin(), pending_.end(), [this](size_t index) { return !downloadInfo[index].ready; });
}

BundleLibrary::LoadingProgressInfo BundleLibrary::LoadingProgress() const {
    LoadingProgressInfo progress;
    if (loadingMap_) {
        if (mapDownload_ && !mapDownload_.finished()) progress.pp = mapDownload_.progress();
        return progress;
    }
    for (size_t index : pending_) {
        const DownloadInfo& info = downloadInfo[index];
        float part = info.ready || !info.download ? 1 : info.download.progress();
        progress.pp += part / static_cast<float>(pending_.size());
        progress.bytesTotal += info.bytesTotal;
        progress.bytesNow += roundedToInt(part * static_cast<float>(info.bytesTotal));
    }
    progress.bytesNow /= 1024;
    progress.bytesTotal /= 1024;
    return progress;
}

}
