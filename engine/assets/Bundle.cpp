/*
 * Opens archives as bundles of named assets and finds assets in one bundle or across the list of
 * open ones. A new bundle indexes its members and joins the list; load() picks the entries with a
 * fitting name and kind, reads them on first use and keeps the result in the entry. Reading an xml
 * file can ask for more assets through GameSurroundings, so loads may nest, and a flag in each
 * entry stops circles. Unloading takes the bundle off the list before its contents go.
 */
#include "engine/assets/Bundle.h"

#include "engine/assets/TextFile.h"
#include "engine/base/Log.h"

#include <algorithm>
#include <map>
#include <set>

namespace tess {

namespace {

// Pointers without ownership, in the order of opening, which is also the order of search. A bundle
// must leave the list before it is destroyed.
std::vector<Bundle*>& openBundles() {
    static std::vector<Bundle*> bundles;
    return bundles;
}

// Made on first use, so that static AssetReader objects in any source file can register before
// main() whatever their order. It is never deleted and so stays usable while the program ends.
std::map<std::string, AssetReader, std::less<>>& readers() {
    static auto& readers = *new std::map<std::string, AssetReader, std::less<>>;
    return readers;
}

std::string folder;

// The running game logs mistakes in content and goes on; the builder has reported them before.
class GameSurroundings final : public FileSurroundings {
public:
    explicit GameSurroundings(Bundle& bundle) : bundle_(bundle) {}
    Asset<Resource> asset(const std::string& path, const Type& kind) override {
        // The bundle's own assets win over those of the same name in other open bundles.
        Asset<Resource> found = bundle_.load(path, kind);
        if (!found) found = findAsset(path, kind);
        if (!found) throw std::invalid_argument("there is no " + kind.name.text() + " \"" + path + "\"");
        return found;
    }
    void problem(const Problem& problem) override { logWarning(problem.message()); }

private:
    Bundle& bundle_;
};

}

AssetReader::AssetReader(const char* extension, const Type& (*kind)(), Read read) : kind(kind), read(read) {
    // Stores a copy, so find() hands out pointers into the map, not to the object that registered.
    if (!readers().emplace(extension, *this).second) throw std::logic_error(std::string("two readers for .") + extension);
}

const AssetReader* AssetReader::find(std::string_view extension) {
    auto found = readers().find(extension);
    return found == readers().end() ? nullptr : &found->second;
}

void Bundle::describe(Describe<Bundle>&) {}

Bundle::Bundle(std::string source, Archive archive) : source_(std::move(source)), archive_(std::move(archive)) {
    // The index keeps pointers to entries, so the vector must not grow beyond this reservation and
    // move them. The entries in turn refer to members and names inside archive_.
    entries_.reserve(archive_->members().size());
    for (const Archive::Member& member : archive_->members()) {
        const std::string_view file = member.name;
        // "ui/play.png" has its dot at 7, which gives the path "ui/play" and the extension "png";
        // it is indexed as "ui/play" and as "play". Without a dot the whole name is the path and
        // the extension is empty.
        const size_t dot = std::min(file.rfind('.'), file.size());
        const std::string_view path = file.substr(0, dot), extension = file.substr(std::min(dot + 1, file.size()));
        Entry& entry = entries_.emplace_back(member, path, extension);
        index_.emplace(path, &entry);
        if (size_t slash = path.rfind('/'); slash != std::string_view::npos) index_.emplace(path.substr(slash + 1), &entry);
    }
    openBundles().push_back(this);
}

Asset<Bundle> Bundle::open(const std::string& file) {
    // Opening a file again gives the bundle that is already open, as long as it hasn't been
    // unloaded.
    for (Bundle* bundle : openBundles()) {
        if (bundle->source_ == file) return bundle;
    }
    return new Bundle(file, Archive(file));
}

Asset<Bundle> Bundle::open(Bytes bytes) { return new Bundle("", Archive(std::move(bytes))); }

Bundle::~Bundle() {
    if (!ended()) unload();
}

void Bundle::check() const { archive_->check(); }

void Bundle::unload() {
    std::erase(openBundles(), this);
    // The order matters: the index has views and pointers into the entries and names, and the
    // entries refer to the archive's members, so the archive goes last.
    index_.clear();
    entries_.clear();
    archive_.reset();
}

std::vector<std::string> Bundle::paths() const {
    std::vector<std::string> paths;
    for (const Entry& entry : entries_) paths.emplace_back(entry.path);
    return paths;
}

Bytes Bundle::read(const std::string& file) const {
    for (const Entry& entry : entries_) {
        if (entry.member.name == file) return archive_->read(entry.member);
    }
    throw std::runtime_error("there is no " + file + " in " + source_);
}

bool Bundle::contains(std::string_view path) const { return index_.contains(path); }

// Files may share a name: "ui/play.png" and "sounds/play.sound" are both found as "play", and the
// kind decides between them.
Asset<Resource> Bundle::load(std::string_view path, const Type& kind) {
    auto [from, to] = index_.equal_range(path);
    for (auto found = from; found != to; ++found) {
        Entry& entry = *found->second;
        const AssetReader* reader = AssetReader::find(entry.extension);
        // Skips a file before reading it when its reader's kind and the wanted kind are unrelated.
        // A reader of a more general kind passes, since the asset's real type is known only after
        // loading and is tested below. Of the files without a reader, only xml ones are tried.
        if (reader ? !reader->kind().isA(kind) && !kind.isA(reader->kind()) : entry.extension != "xml") continue;
        Asset<Resource> asset = load(entry);
        if (asset && asset->type().isA(kind)) return asset;
    }
    return {};
}

Asset<Resource> Bundle::load(Entry& entry) {
    if (entry.loaded) return entry.loaded;
    const std::string file = entry.member.name;
    // Thrown outside the try block, so a circle is reported to whoever asked for this asset in the
    // middle of its own loading.
    if (entry.loading) throw std::invalid_argument(file + " refers to itself");
    entry.loading = true;
    Asset<Bundle> self(this);    // keeps the bundle alive, since reading may run code that drops it
    try {
        Bytes bytes = archive_->read(entry.member);
        if (entry.extension == "xml") {
            std::string_view xml(reinterpret_cast<const char*>(bytes.data()), bytes.size());
            GameSurroundings around(*this);
            entry.loaded = readResource(xml, file, around);
        } else if (const AssetReader* reader = AssetReader::find(entry.extension)) {
            entry.loaded = reader->read(std::move(bytes), std::string(entry.path));
        }
    } catch (const std::exception& error) {
        // The entry stays empty after a failure, so the next request reads the file again. Since
        // the error goes no further, the flag below is cleared here too.
        logError(file + ": " + error.what());
    }
    entry.loading = false;
    if (entry.loaded) entry.loaded->setPath(std::string(entry.path));
    return entry.loaded;
}

const Bundle::Entry* Bundle::findScene(std::string_view name) const {
    auto [from, to] = index_.equal_range(name);
    for (auto found = from; found != to; ++found) {
        if (found->second->extension == "scene") return found->second;
    }
    return nullptr;
}

bool Bundle::hasScene(std::string_view name) const { return findScene(name); }

std::vector<std::unique_ptr<Object>> Bundle::loadScene(std::string_view name) {
    const Entry* entry = findScene(name);
    if (!entry) throw std::invalid_argument("there is no scene " + std::string(name) + " in " + path());
    const std::string file = entry->member.name;
    const Bytes bytes = archive_->read(entry->member);
    GameSurroundings around(*this);
    // Nothing is kept in the entry, so each call builds new objects.
    return readScene({reinterpret_cast<const char*>(bytes.data()), bytes.size()}, file, around);
}

void Bundle::releaseUnused() {
    // An asset that is released may have been the last user of another one.
    for (bool released = true; released;) {
        released = false;
        for (Entry& entry : entries_) {
            // One use is the entry's own. If a texture stands before the only material that uses
            // it, the first pass frees the material and the second one the texture; a pass that
            // frees nothing ends the loop.
            if (!entry.loaded || entry.loaded->uses() > 1) continue;
            entry.loaded = {};
            released = true;
        }
    }
}

Asset<Resource> findAsset(std::string_view path, const Type& kind) {
    // Loading may run code that opens or drops bundles. An index compared with the current size
    // copes with a list that changes, while an iterator could become invalid.
    for (size_t i = 0; i < openBundles().size(); ++i) {
        if (Asset<Resource> found = openBundles()[i]->load(path, kind)) return found;
    }
    return {};
}

std::vector<std::string> assetPaths(std::string_view folder) {
    // The set sorts the paths and merges equal ones, such as a path that two bundles hold.
    std::set<std::string> found;
    for (Bundle* bundle : openBundles()) {
        for (std::string& path : bundle->paths()) {
            if (path.starts_with(folder)) found.insert(std::move(path));
        }
    }
    return {found.begin(), found.end()};
}

std::vector<std::unique_ptr<Object>> loadScene(const std::string& name) {
    for (Bundle* bundle : openBundles()) {
        // Returns from within the loop, so it doesn't matter if loading the scene changes the
        // list.
        if (bundle->hasScene(name)) return bundle->loadScene(name);
    }
    throw std::invalid_argument("no open bundle holds it");
}

void releaseUnusedAssets() {
    for (Bundle* bundle : std::vector<Bundle*>(openBundles())) bundle->releaseUnused();
}

void setAssetFolder(std::string path) { folder = std::move(path); }
const std::string& assetFolder() { return folder; }

}
