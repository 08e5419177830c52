#pragma once

#include "engine/assets/Archive.h"
#include "engine/base/Asset.h"
#include "engine/base/Type.h"
#include "engine/scene/Object.h"

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

namespace tess {

// A packed folder of content. An asset is loaded on first use and stays until the bundle has been unloaded and the asset has
// no user.
class Bundle : public Resource {
    RECORD(Bundle, Resource)

public:
    // Opens a bundle from a file, or from its bytes as the network brought them. Throws when they are no bundle.
    static Asset<Bundle> open(const std::string& file);
    static Asset<Bundle> open(Bytes bytes);
    ~Bundle() override;
    // Throws when a file of the bundle is damaged. Call this for downloaded bundles.
    void check() const;

    // These take the stored path or the bare name, without extension. An unknown name or another kind of asset gives none.
    bool contains(std::string_view path) const;
    Asset<Resource> load(std::string_view path, const Type& kind);
    template<class T>
    Asset<T> load(std::string_view path) {
        return load(path, T::staticType()).template as<T>();
    }
    bool hasScene(std::string_view name) const;
    std::vector<std::unique_ptr<Object>> loadScene(std::string_view name);

    std::vector<std::string> paths() const;       // of all assets, without extension
    Bytes read(const std::string& file) const;    // `file` has its extension; throws when it is missing
    void releaseUnused();

protected:
    void unload() override;

private:
    Bundle(std::string source, Archive archive);
    struct Entry {
        const Archive::Member& member;
        std::string_view path, extension;    // parts of the asset's name
        Asset<Resource> loaded;
        bool loading = false;
    };
    Asset<Resource> load(Entry& entry);
    const Entry* findScene(std::string_view name) const;

    std::string source_;                // the bundle's file; empty when it came as bytes
    std::optional<Archive> archive_;    // open until the bundle is unloaded
    std::vector<Entry> entries_;
    std::unordered_multimap<std::string_view, Entry*> index_;
};

// Makes assets of one kind from the files with its extension, as the content builder left them:
//     static const AssetReader sounds("sound", &AudioClip::staticType, readSound);
struct AssetReader {
    using Read = Asset<Resource> (*)(Bytes bytes, const std::string& path);
    AssetReader(const char* extension, const Type& (*kind)(), Read read);
    static const AssetReader* find(std::string_view extension);
    const Type& (*kind)();
    Read read;
};

// Looks in all open bundles, built-in content first; none when the asset is missing.
Asset<Resource> findAsset(std::string_view path, const Type& kind);
template<class T>
Asset<T> findAsset(std::string_view path) {
    return findAsset(path, T::staticType()).template as<T>();
}
std::vector<std::string> assetPaths(std::string_view folder);               // sorted; from all open bundles
std::vector<std::unique_ptr<Object>> loadScene(const std::string& name);    // for World::setSceneSource
void releaseUnusedAssets();

// Fetched bundles are not kept between runs, so none is ever found and there is nothing to clear.
inline bool isBundleKept(std::string_view, int) { return false; }
inline void clearKeptBundles() {}

// The folder with the bundles.
void setAssetFolder(std::string folder);
const std::string& assetFolder();

}
