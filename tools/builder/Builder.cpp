/*
 * Turns the sources of a project into bundles and redoes just what has changed. Builder::build
 * lists the sources, compares them with the state of the last run, runs the recipes of the changed
 * ones in several threads, checks the texts against the whole content, and then packs. Mistakes
 * are gathered in problems_ instead of ending the run at the first one. The state is written last,
 * after a build without problems, so sources that failed or changed are taken up again next time.
 */
#include "tools/builder/Builder.h"

#include "engine/assets/Bundle.h"
#include "engine/scene/layers.h"
#include "engine/scene/paths.h"
#include "tools/builder/Export.h"
#include "tools/builder/Zip.h"

#include <algorithm>
#include <atomic>
#include <fstream>
#include <mutex>
#include <sstream>
#include <thread>

namespace tess::builder {

namespace fs = std::filesystem;

namespace {

// A file that can't be opened gives an empty string and no error. readState and pack need this in
// a fresh output folder, where there is no state and no earlier bundle.
std::string readFile(const fs::path& file) {
    std::ifstream stream(file, std::ios::binary);
    std::ostringstream text;
    text << stream.rdbuf();
    return text.str();
}

// Writes to a neighbouring ".new" file and renames it over the old one, so a failed write leaves
// the old file whole.
void writeFile(const fs::path& file, const void* data, size_t size) {
    fs::create_directories(file.parent_path());
    fs::path fresh = file;
    fresh += ".new";
    std::ofstream stream(fresh, std::ios::binary);
    stream.write(static_cast<const char*>(data), static_cast<std::streamsize>(size));
    // Closing writes out what is still buffered, so a full disk shows in the check below and not
    // after the rename.
    stream.close();
    if (!stream) throw std::runtime_error("can't write " + file.string());
    fs::rename(fresh, file);
}

// Gives "png" for "ui/door.png", and an empty string where there is no extension.
std::string extensionOf(const std::string& path) { return fs::path(path).extension().string().erase(0, 1); }
std::string stemOf(const std::string& path) { return path.substr(0, path.rfind('.')); }
std::string bareName(const std::string& path) { return path.substr(path.rfind('/') + 1); }

// Answers for the whole content while texts are read: templates and records are read themselves, all other assets only
// have to be there and of the right kind.
class ContentSurroundings final : public FileSurroundings {
public:
    // Keeps references to both arguments, so they must outlive this object.
    ContentSurroundings(const fs::path& project, std::vector<Problem>& problems) : project_(project), problems_(problems) {}

    // A kind of null marks a text file, whose real type is known just after it has been read.
    void addText(const std::string& path) { add(path, nullptr); }
    // Results that no AssetReader handles are left out, so a reference to one is reported as
    // missing.
    void addResult(const std::string& path) {
        if (const AssetReader* reader = AssetReader::find(extensionOf(path))) add(path, &reader->kind());
    }

    void check(const std::string& path) {
        std::string xml = readFile(locate(project_, path));
        if (isScene(xml))
            checkScene(xml, path);
        else
            load(path);
    }
    // A scene that a recipe wrote stands in the lines of its source.
    void checkScene(const std::string& xml, const std::string& source) {
        // The objects are kept after the check, because checkLate looks for the targets of late
        // fields among them.
        for (auto& object : readScene(xml, source, *this)) scenes_.push_back(std::move(object));
    }
    // A field that names objects of other files is right if some scene or template has them.
    void checkLate() {
        // Needs the scenes and templates of the whole content, so it has to run after the last
        // text was checked. Their roots are the tops from which findPath starts.
        std::vector<Object*> tops;
        for (const auto& object : scenes_) tops.push_back(object.get());
        for (const auto& [path, resource] : loaded_) {
            if (auto made = resource.as<Template>()) tops.push_back(&made->root());
        }
        auto find = [&](std::string_view path) {
            auto found = findPath(tops, "/" + std::string(path));
            return found.empty() ? Ref<Object>() : Ref<Object>(found.front());
        };
        for (auto& [late, place] : late_) {
            try {
                // True means that all objects were found. Otherwise the stored place, which has
                // the file and line of the field, gets its text and becomes a problem.
                if (LateFields::fill(late, find)) continue;
                place.text = late.field + ": no scene or template has all objects of \"" + late.text + "\"";
            } catch (const std::invalid_argument& error) {
                place.text = late.field + ": " + error.what();
            }
            problems_.push_back(place);
        }
    }

    // Looks at each file known by this name or path. A built asset of a fitting kind gives an
    // empty asset, which means that it is there but not loaded; a text is loaded to learn its
    // type. If nothing fits, it throws, and the reader's caller learns of the missing asset.
    Asset<Resource> asset(const std::string& path, const Type& kind) override {
        auto [from, to] = files_.equal_range(path);
        for (auto found = from; found != to; ++found) {
            const auto& [file, fileKind] = found->second;
            // Related kinds fit in both directions, since the wanted kind may be broader or
            // narrower than the one the reader names.
            if (fileKind && (fileKind->isA(kind) || kind.isA(*fileKind))) return {};
            if (fileKind) continue;
            Asset<Resource> text = load(file);
            if (text && text->type().isA(kind)) return text;
        }
        throw std::invalid_argument("there is no " + kind.name.text() + " \"" + path + "\"");
    }
    // Text files are taken on trust here, since a reference that is followed later may lead back to its own file.
    void expect(const std::string& path, const Type& kind) override {
        auto [from, to] = files_.equal_range(path);
        bool isThere = std::any_of(from, to, [&](const auto& found) {
            const Type* fileKind = found.second.second;
            return !fileKind || fileKind->isA(kind) || kind.isA(*fileKind);
        });
        if (!isThere) throw std::invalid_argument("there is no " + kind.name.text() + " \"" + path + "\"");
    }
    void problem(const Problem& problem) override { problems_.push_back(problem); }
    void late(LateFields::Late late, const Problem& place) override { late_.emplace_back(std::move(late), place); }

private:
    // Enters a file under its path without extension and under its bare name, so "ui/door.png" is
    // found as "ui/door" and as "door". Several files may share a name, hence the multimap.
    void add(const std::string& path, const Type* kind) {
        std::string stem = stemOf(path);
        files_.emplace(stem, std::pair(path, kind));
        if (bareName(stem) != stem) files_.emplace(bareName(stem), std::pair(path, kind));
    }

    // Reads a text once and keeps the result for later references. Reading may come back here
    // through asset() for other files.
    Asset<Resource> load(const std::string& path) {
        // The entry is made before the file is read, so a reference that leads back to this file
        // finds it and is stopped by the check on loading_ instead of recursing without end.
        auto [known, isNew] = loaded_.try_emplace(path);
        if (!isNew) {
            if (loading_.contains(path)) throw std::invalid_argument(path + " refers to itself");
            return known->second;
        }
        loading_.insert(path);
        std::string xml = readFile(locate(project_, path));
        // A scene is no resource and gives null, so it can't satisfy a reference to an asset.
        Asset<Resource> resource = isScene(xml) ? nullptr : readResource(xml, path, *this);
        if (resource) resource->setPath(stemOf(path));
        loading_.erase(path);
        return loaded_[path] = resource;
    }

    const fs::path& project_;
    std::vector<Problem>& problems_;
    // From a path without extension, or a bare name, to the file and its kind; the kind is null
    // for texts.
    std::multimap<std::string, std::pair<std::string, const Type*>> files_;
    // By file path. The value is null for scenes and for texts that are still being read.
    std::map<std::string, Asset<Resource>> loaded_;
    std::set<std::string> loading_;
    std::vector<std::unique_ptr<Object>> scenes_;
    std::vector<std::pair<LateFields::Late, Problem>> late_;
};

}

Builder::Builder(fs::path project, fs::path output) : project_(std::move(project)), output_(std::move(output)) {}

// Returns false if there are problems, and true if the output is up to date, also when there was
// nothing to do.
bool Builder::build() {
    fs::create_directories(output_);
    findSources();
    // findSources has put the present version into version_, and readState overwrites it with the
    // stored one, so the present one is kept aside for the comparison.
    std::string version = version_;
    readState();
    // Another version means a changed builder, bundle list or layer list. Forgetting what was made
    // has each source built again.
    if (version != version_) made_.clear();
    version_ = version;

    std::vector<std::string> changed;
    for (const std::string& path : sources_) {
        if (!isUpToDate(path)) changed.push_back(path);
    }
    // Forgets sources that no longer exist. Even if nothing else changed, the bundles must be
    // packed again without their results. The search needs sources_ sorted, as findSources leaves
    // it.
    bool gone = std::erase_if(
        made_, [&](const auto& entry) { return !std::binary_search(sources_.begin(), sources_.end(), entry.first); });
    if (changed.empty() && !gone) return true;
    builtCount_ = changed.size();

    runRecipes(changed);
    checkTexts();
    // Returns before writeState, so the old state stays and the next build tries the changed
    // sources again.
    if (!problems_.empty()) return false;
    pack();
    writeState();
    return true;
}

// Fills sources_ with whatever has to be built and texts_ with the XML files among them, which are
// checked and packed as they are.
void Builder::findSources() {
    for (const char* part : {"content", "samples"}) {
        fs::path root = project_ / part;
        if (!fs::is_directory(root)) continue;
        for (const auto& entry : fs::recursive_directory_iterator(root)) {
            if (!entry.is_regular_file()) continue;
            // Paths are relative to content, but those of samples keep their folder:
            // content/ui/a.xml becomes "ui/a.xml" and samples/a.xml stays "samples/a.xml".
            std::string path =
                entry.path().lexically_relative(part == std::string("samples") ? project_ : root).generic_string();
            std::string extension = extensionOf(path);
            if (extension == "xml") texts_.push_back(path);
            // Text files directly in a root folder, such as bundles.txt, are lists for the builder
            // and not sources.
            bool isOwnList = extension == "txt" && path.find('/') == std::string::npos;
            if (extension == "xml" || (Recipe::find(extension) && !isOwnList)) sources_.push_back(path);
        }
    }
    std::sort(sources_.begin(), sources_.end());
    std::sort(texts_.begin(), texts_.end());

    // The time of the running program is part of the version, so a newly built builder rebuilds
    // the content.
    fs::path self = fs::read_symlink("/proc/self/exe");
    version_ = std::to_string(fs::last_write_time(self).time_since_epoch().count()) + "-" + stampOf("bundles.txt") + "-" +
               stampOf("layers.txt");
    // Sets the layer names before scenes and templates are read.
    readLayerNames(readFile(project_ / "content/layers.txt"));
}

// A file by its size and time, a folder (with a slash behind) by its list of files.
std::string Builder::stampOf(const std::string& path) const {
    fs::path file = locate(project_, path);
    std::error_code error;
    // Only the names count here: a file added, removed or renamed changes the stamp, while an
    // edited one doesn't. They are sorted because the file system lists them in no fixed order.
    if (path.ends_with('/')) {
        std::vector<std::string> names;
        for (const auto& entry : fs::recursive_directory_iterator(file, error)) names.push_back(entry.path().string());
        std::sort(names.begin(), names.end());
        std::string all;
        for (const std::string& name : names) all += name;
        return std::to_string(std::hash<std::string>()(all));
    }
    auto time = fs::last_write_time(file, error);
    // Being absent is a stamp too, so a source that looked for a missing file is built again once
    // that file appears.
    if (error) return "none";
    return std::to_string(fs::file_size(file, error)) + "@" + std::to_string(time.time_since_epoch().count());
}

// A source is up to date if each file read for it last time still has the same stamp, which covers
// included files as well as the source.
bool Builder::isUpToDate(const std::string& path) const {
    auto known = made_.find(path);
    if (known == made_.end()) return false;
    return std::all_of(known->second.reads.begin(), known->second.reads.end(),
                       [&](const auto& read) { return stampOf(read.first) == read.second; });
}

void Builder::runRecipes(const std::vector<std::string>& paths) {
    Type::all();    // all classes are described before several threads look one up
    std::atomic<size_t> next = 0;
    std::mutex mutex;
    auto work = [&] {
        // Each thread takes the next free index from the shared counter until the paths run out,
        // so slow recipes don't hold up the rest.
        for (size_t i; (i = next++) < paths.size();) {
            const std::string& path = paths[i];
            Source source(project_, path);
            try {
                if (Recipe::Build build = Recipe::find(extensionOf(path)))
                    build(source);
                else
                    source.read(path);
                for (const auto& [result, data] : source.results())
                    writeFile(output_ / "files" / result, data.data(), data.size());
            } catch (const std::exception& error) {
                auto* mistake = dynamic_cast<const Mistake*>(&error);
                std::lock_guard lock(mutex);
                report(path, mistake ? mistake->line : 0, error.what());
                continue;
            }
            Made made;
            for (const std::string& read : source.reads()) made.reads[read] = stampOf(read);
            for (const auto& [result, data] : source.results()) made.results.push_back(result);
            // made_ and problems_ are shared by the threads and changed just under the lock, while
            // building and writing files happen outside it.
            std::lock_guard lock(mutex);
            made_[path] = std::move(made);
        }
    };
    // Declared last, so the threads are joined at the end of the function before the counter, the
    // mutex and the work they use are destroyed.
    std::vector<std::jthread> threads;
    // The number of processors may be unknown and given as 0, so at least one thread is counted.
    // No more are started than there are paths, and none for an empty list.
    size_t count = std::min<size_t>(std::max(1u, std::thread::hardware_concurrency()), paths.size());
    for (size_t i = 0; i < count; ++i) threads.emplace_back(work);
}

// First enters each text and result by name and then checks, so a text may refer to files that
// come later in the order.
void Builder::checkTexts() {
    ContentSurroundings content(project_, problems_);
    for (const std::string& path : texts_) content.addText(path);
    for (const auto& [path, made] : made_) {
        for (const std::string& result : made.results) content.addResult(result);
    }
    // Turns an exception into a problem of that file, and the others are still checked.
    auto guard = [&](const std::string& path, auto check) {
        try {
            check();
        } catch (const std::exception& error) {
            report(path, 0, error.what());
        }
    };
    for (const std::string& path : texts_) guard(path, [&] { content.check(path); });
    for (const auto& [path, made] : made_) {
        for (const std::string& result : made.results) {
            if (extensionOf(result) == "scene")
                guard(path, [&] { content.checkScene(readFile(output_ / "files" / result), path); });
        }
    }
    content.checkLate();
    // Exports are written from content without problems. One that fails adds a problem itself,
    // which keeps build from packing.
    if (!problems_.empty()) return;
    for (const Export* one : Export::all()) {
        guard(one->file, [&] {
            const std::string text = one->write(content, project_);
            if (!text.empty()) writeFile(output_ / one->file, text.data(), text.size());
        });
    }
}

// bundles.txt says which folders have a bundle of their own, "name: path path"; everything else is built in.
void Builder::pack() {
    std::vector<std::pair<std::string, std::string>> places;    // path prefix to bundle
    std::map<std::string, std::map<std::string, Bytes>> bundles{{"base", {}}};
    std::istringstream lines(readFile(project_ / "content/bundles.txt"));
    for (std::string line; std::getline(lines, line);) {
        std::istringstream words(line);
        std::string bundle;
        if (!(words >> bundle) || !bundle.ends_with(':')) continue;
        bundle.pop_back();
        // Creates the bundle even if no file falls into it.
        bundles[bundle];
        for (std::string prefix; words >> prefix;) places.emplace_back(prefix, bundle);
    }
    auto add = [&](const std::string& path, const std::string& data) {
        std::string bundle = "base";
        size_t longest = 0;
        // The longest matching prefix wins: with "maps" and "maps/old" in two bundles,
        // "maps/old/a.xml" goes to that of "maps/old". Of equal prefixes the first stays, and a
        // path without a match goes to "base".
        for (const auto& [prefix, name] : places) {
            if (!path.starts_with(prefix) || prefix.size() <= longest) continue;
            bundle = name;
            longest = prefix.size();
        }
        bundles[bundle][path] = Bytes(data.begin(), data.end());
    };
    for (const std::string& path : texts_) {
        std::string xml = readFile(locate(project_, path));
        // The extension in the bundle tells scenes from resources, though both are .xml files in
        // the project.
        add(stemOf(path) + (isScene(xml) ? ".scene" : ".xml"), xml);
    }
    for (const auto& [path, made] : made_) {
        for (const std::string& result : made.results) add(result, readFile(output_ / "files" / result));
    }
    add("layers.txt", readFile(project_ / "content/layers.txt"));
    for (const auto& [name, files] : bundles) {
        Bytes packed = zip(files);
        std::string before = readFile(output_ / (name + ".bundle"));
        // An unchanged bundle is not written again and keeps its file time.
        if (before.size() != packed.size() ||
            !std::equal(packed.begin(), packed.end(), reinterpret_cast<const uint8_t*>(before.data())))
            writeFile(output_ / (name + ".bundle"), packed.data(), packed.size());
    }
}

// Takes no lock itself, so threads must hold the mutex of runRecipes when they call it.
void Builder::report(const std::string& path, int line, const std::string& text) { problems_.push_back({path, line, text}); }

// Writes a line for each source: its path, the files it read with their stamps, and its results.
void Builder::writeState() const {
    std::ostringstream state;
    state << version_ << '\n';
    for (const auto& [path, made] : made_) {
        // The number of reads comes first, since reads and results share the line and readState
        // must know where the results begin.
        state << path << '\t' << made.reads.size();
        for (const auto& [read, stamp] : made.reads) state << '\t' << read << '\t' << stamp;
        for (const std::string& result : made.results) state << '\t' << result;
        state << '\n';
    }
    std::string text = state.str();
    writeFile(output_ / "state", text.data(), text.size());
}

// Reads what writeState wrote. Without a state file version_ becomes empty and made_ stays empty,
// so build takes each source as changed.
void Builder::readState() {
    std::istringstream state(readFile(output_ / "state"));
    std::getline(state, version_);
    for (std::string line; std::getline(state, line);) {
        std::istringstream words(line);
        std::string path, word;
        std::getline(words, path, '\t');
        std::getline(words, word, '\t');
        Made& made = made_[path];
        for (int left = std::stoi(word); left > 0; --left) {
            // The path of the source has served as key already, so the variable is used again for
            // the files read. Each is followed by its stamp, and what is left on the line are
            // results.
            std::getline(words, path, '\t');
            std::getline(words, made.reads[path], '\t');
        }
        while (std::getline(words, word, '\t')) made.results.push_back(word);
    }
}

}
