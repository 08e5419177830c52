#pragma once

#include "engine/base/Asset.h"
#include "engine/base/Type.h"
#include "engine/scene/Object.h"

#include <memory>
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
    static Asset<Bundle> open(Bytes bytes, const std::string& name);
    ~Bundle() override;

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
    explicit Bundle(std::string name);
    struct Entry {
        std::string path;
        std::string extension;
        Asset<Resource> loaded;
        bool loading = false;
    };
    void listFolder(const std::string& folder);
    void makeIndex();
    Asset<Resource> load(Entry& entry);
    const Entry* findScene(std::string_view name) const;

    std::string source_;    // what PhysicsFS knows it by
    std::string mount_;     // each has a place of its own, since bundles may hold equal paths
    std::vector<std::unique_ptr<Entry>> entries_;
    std::unordered_multimap<std::string_view, Entry*> index_;
};

// For the bytes of one that may have been damaged on its way: throws when a file in it isn't as it was packed.
void checkBundle(ByteView bytes);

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
