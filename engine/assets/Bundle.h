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

// A packed folder of content. An asset is loaded when somebody first asks for it and stays until the bundle has been
// unloaded and the last user is gone.
class Bundle : public Resource {
    RECORD(Bundle, Resource)

public:
    // The file of a bundle, or its bytes as they came over the network. Throws when it is none.
    static Asset<Bundle> open(const std::string& file);
    static Asset<Bundle> open(Bytes bytes);
    ~Bundle() override;
    // For one that may have been damaged on its way: throws when a file in it isn't as it was packed.
    void check() const;

    // Both take the stored path or the bare name, without extension. An unknown name, or one of another kind, is none.
    bool contains(std::string_view path) const;
    Asset<Resource> load(std::string_view path, const Type& kind);
    template<class T>
    Asset<T> load(std::string_view path) {
        return load(path, T::staticType()).template as<T>();
    }
    bool hasScene(std::string_view name) const;
    std::vector<std::unique_ptr<Object>> loadScene(std::string_view name);

    std::vector<std::string> paths() const;       // of all assets, without extension
    Bytes read(const std::string& file) const;    // with extension; throws when it is missing
    void releaseUnused();

protected:
    void unload() override;

private:
    Bundle(std::string source, Archive archive);
    struct Entry {
        const Archive::Member& member;
        std::string_view path, extension;    // of its name
        Asset<Resource> loaded;
        bool loading = false;
    };
    Asset<Resource> load(Entry& entry);
    const Entry* findScene(std::string_view name) const;

    std::string source_;                // the file, if there is one
    std::optional<Archive> archive_;    // until it is unloaded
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

// From all open bundles, built-in content first; none when it is missing.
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

// Where bundles lie, readable as files.
void setAssetFolder(std::string folder);
const std::string& assetFolder();

}
