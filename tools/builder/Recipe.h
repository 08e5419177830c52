#pragma once

#include "engine/base/Value.h"

#include <filesystem>
#include <map>
#include <set>
#include <stdexcept>
#include <string>
#include <vector>

namespace tess::builder {

// A mistake in a source, with the line where it stands (0 for the whole file).
struct Mistake : std::runtime_error {
    Mistake(int line, const std::string& text) : std::runtime_error(text), line(line) {}
    int line;
};

// A stored path as a file of the project: samples lie beside the content, all else in it.
std::filesystem::path locate(const std::filesystem::path& project, const std::string& path);

// A source while it is built. Each file that it reads is noted, and a change of that file builds the source again.
class Source {
public:
    Source(std::filesystem::path project, std::string path) : project_(std::move(project)), path_(std::move(path)) {}

    const std::string& path() const { return path_; }    // "sounds/pistol.sound", from the root of the content
    std::string stem() const { return path_.substr(0, path_.rfind('.')); }
    std::string text() { return read(path_); }
    std::string read(const std::string& path);    // any file of the content; throws Mistake when it is missing
    std::vector<std::string> list(const std::string& folder, const std::string& extension);    // sorted paths
    std::filesystem::path file(const std::string& path) const { return locate(project_, path); }

    // Writes a file for the game, under the source's own path with another extension, or under a path of its own.
    void write(const std::string& extension, Bytes data) { writeFile(stem() + "." + extension, std::move(data)); }
    void writeFile(const std::string& path, Bytes data) { results_[path] = std::move(data); }

    const std::set<std::string>& reads() const { return reads_; }
    const std::map<std::string, Bytes>& results() const { return results_; }

private:
    std::filesystem::path project_;
    std::string path_;
    std::set<std::string> reads_;
    std::map<std::string, Bytes> results_;
};

// How sources with one extension become what the game reads. Recipes run side by side on several threads, so they work on
// plain data: no objects, no assets.
//
//     static const Recipe sounds("sound", buildSound);
//
// References from text files are checked by the AssetReader of the extension that a recipe writes.
struct Recipe {
    using Build = void (*)(Source& source);
    Recipe(const char* extension, Build build);
    static Build find(const std::string& extension);    // none for files that only other sources read
};

}
