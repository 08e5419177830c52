#include "engine/assets/Bundle.h"

#include "engine/assets/TextFile.h"
#include "engine/base/ByteReader.h"
#include "engine/base/Log.h"

#include <physfs.h>
#include <zlib.h>

#include <algorithm>
#include <map>
#include <set>

namespace tess {

namespace {

std::vector<Bundle*>& openBundles() {
    static std::vector<Bundle*> bundles;
    return bundles;
}

std::map<std::string, AssetReader, std::less<>>& readers() {
    static auto& readers = *new std::map<std::string, AssetReader, std::less<>>;
    return readers;
}

std::string folder;

[[noreturn]] void fail(const std::string& what) {
    throw std::runtime_error(what + ": " + PHYSFS_getErrorByCode(PHYSFS_getLastErrorCode()));
}

void start() {
    if (!PHYSFS_isInit() && !PHYSFS_init(nullptr)) fail("can't read bundles");
}

// The running game logs mistakes and goes on; the builder has shown them before.
class GameSurroundings final : public FileSurroundings {
public:
    explicit GameSurroundings(Bundle& bundle) : bundle_(bundle) {}
    Asset<Resource> asset(const std::string& path, const Type& kind) override {
        Asset<Resource> found = bundle_.load(path, kind);
        if (!found) found = findAsset(path, kind);
        if (!found) throw std::invalid_argument("there is no " + kind.name.text() + " \"" + path + "\"");
        return found;
    }
    void problem(const Problem& problem) override { logWarning(problem.message()); }
    bool isComing(std::string_view) const override { return false; }

private:
    Bundle& bundle_;
};

}

AssetReader::AssetReader(const char* extension, const Type& (*kind)(), Read read) : kind(kind), read(read) {
    if (!readers().emplace(extension, *this).second) throw std::logic_error(std::string("two readers for .") + extension);
}

const AssetReader* AssetReader::find(std::string_view extension) {
    auto found = readers().find(extension);
    return found == readers().end() ? nullptr : &found->second;
}

void Bundle::describe(Describe<Bundle>&) {}

Bundle::Bundle(std::string name) : source_(std::move(name)) {
    static int count = 0;
    mount_ = "bundle" + std::to_string(++count);
}

Asset<Bundle> Bundle::open(const std::string& file) {
    for (Bundle* bundle : openBundles()) {
        if (bundle->source_ == file) return bundle;
    }
    start();
    Asset<Bundle> bundle(new Bundle(file));
    if (!PHYSFS_mount(file.c_str(), bundle->mount_.c_str(), 1)) fail(file);
    bundle->makeIndex();
    return bundle;
}

Asset<Bundle> Bundle::open(Bytes bytes, const std::string& name) {
    start();
    Asset<Bundle> bundle(new Bundle(name));
    bundle->source_ = bundle->mount_ + ".zip";
    auto* kept = new uint8_t[bytes.size()];
    std::copy(bytes.begin(), bytes.end(), kept);
    auto release = [](void* bytes) { delete[] static_cast<uint8_t*>(bytes); };
    if (!PHYSFS_mountMemory(kept, bytes.size(), release, bundle->source_.c_str(), bundle->mount_.c_str(), 1)) {
        release(kept);
        fail(name);
    }
    bundle->makeIndex();
    return bundle;
}

Bundle::~Bundle() {
    if (!ended()) unload();
}

void checkBundle(ByteView bytes) {
    constexpr uint32_t member = 0x04034b50;
    constexpr uint16_t stored = 0;
    for (ByteReader reader(bytes); reader.read<uint32_t>() == member;) {
        reader.read<uint32_t>();    // version and flags
        const auto way = reader.read<uint16_t>();
        reader.read<uint32_t>();    // when it was changed
        const auto checksum = reader.read<uint32_t>(), size = reader.read<uint32_t>();
        reader.read<uint32_t>();    // size when unpacked
        const auto nameSize = reader.read<uint16_t>(), extraSize = reader.read<uint16_t>();
        const size_t begin = reader.position() + nameSize + extraSize;
        const std::string name(bytes.text().substr(reader.position(), nameSize));
        if (begin > bytes.size() || size > bytes.size() - begin) throw std::runtime_error(name + " is cut");
        if (way == stored && crc32(0, bytes.data() + begin, size) != checksum)
            throw std::runtime_error(name + " is damaged");
        reader.setPosition(begin + size);
    }
}

void Bundle::listFolder(const std::string& folder) {
    char** files = PHYSFS_enumerateFiles(folder.c_str());
    for (char** file = files; file && *file; ++file) {
        std::string full = folder + "/" + *file;
        PHYSFS_Stat stat;
        if (PHYSFS_stat(full.c_str(), &stat) && stat.filetype == PHYSFS_FILETYPE_DIRECTORY) {
            listFolder(full);
            continue;
        }
        std::string path = full.substr(mount_.size() + 1);
        size_t dot = std::min(path.rfind('.'), path.size());
        entries_.push_back(
            std::make_unique<Entry>(Entry{path.substr(0, dot), path.substr(std::min(dot + 1, path.size())), {}}));
    }
    PHYSFS_freeList(files);
}

void Bundle::makeIndex() {
    listFolder(mount_);
    for (const auto& entry : entries_) {
        std::string_view path = entry->path;
        index_.emplace(path, entry.get());
        if (size_t slash = path.rfind('/'); slash != std::string_view::npos)
            index_.emplace(path.substr(slash + 1), entry.get());
    }
    openBundles().push_back(this);
}

void Bundle::unload() {
    std::erase(openBundles(), this);
    index_.clear();
    entries_.clear();
    if (PHYSFS_isInit()) PHYSFS_unmount(source_.c_str());
}

std::vector<std::string> Bundle::paths() const {
    std::vector<std::string> paths;
    for (const auto& entry : entries_) paths.push_back(entry->path);
    return paths;
}

Bytes Bundle::read(const std::string& file) const {
    PHYSFS_File* open = PHYSFS_openRead((mount_ + "/" + file).c_str());
    if (!open) fail(file);
    Bytes bytes(PHYSFS_fileLength(open));
    PHYSFS_sint64 length = PHYSFS_readBytes(open, bytes.data(), bytes.size());
    PHYSFS_close(open);
    if (length != static_cast<PHYSFS_sint64>(bytes.size())) fail(file);
    return bytes;
}

bool Bundle::contains(std::string_view path) const { return index_.contains(path); }

Asset<Resource> Bundle::load(std::string_view path, const Type& kind) {
    auto [from, to] = index_.equal_range(path);
    for (auto found = from; found != to; ++found) {
        Entry& entry = *found->second;
        const AssetReader* reader = AssetReader::find(entry.extension);
        if (reader ? !reader->kind().isA(kind) && !kind.isA(reader->kind()) : entry.extension != "xml") continue;
        Asset<Resource> asset = load(entry);
        if (asset && asset->type().isA(kind)) return asset;
    }
    return {};
}

Asset<Resource> Bundle::load(Entry& entry) {
    if (entry.loaded) return entry.loaded;
    std::string file = entry.path + "." + entry.extension;
    if (entry.loading) throw std::invalid_argument(file + " refers to itself");
    entry.loading = true;
    Asset<Bundle> self(this);    // reading may run code that drops the bundle
    try {
        Bytes bytes = read(file);
        if (entry.extension == "xml") {
            std::string_view xml(reinterpret_cast<const char*>(bytes.data()), bytes.size());
            GameSurroundings around(*this);
            entry.loaded = readResource(xml, file, around);
        } else if (const AssetReader* reader = AssetReader::find(entry.extension)) {
            entry.loaded = reader->read(std::move(bytes), entry.path);
        }
    } catch (const std::exception& error) {
        logError(file + ": " + error.what());
    }
    entry.loading = false;
    if (entry.loaded) entry.loaded->setPath(entry.path);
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
    std::string file = entry->path + ".scene";
    Bytes bytes = read(file);
    GameSurroundings around(*this);
    return readScene({reinterpret_cast<const char*>(bytes.data()), bytes.size()}, file, around);
}

void Bundle::releaseUnused() {
    // What goes may have been the last user of something else.
    for (bool released = true; released;) {
        released = false;
        for (const auto& entry : entries_) {
            if (!entry->loaded || entry->loaded->uses() > 1) continue;
            entry->loaded = {};
            released = true;
        }
    }
}

Asset<Resource> findAsset(std::string_view path, const Type& kind) {
    for (size_t i = 0; i < openBundles().size(); ++i) {
        if (Asset<Resource> found = openBundles()[i]->load(path, kind)) return found;
    }
    return {};
}

std::vector<std::string> assetPaths(std::string_view folder) {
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
