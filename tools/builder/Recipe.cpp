#include "tools/builder/Recipe.h"

#include <algorithm>
#include <fstream>
#include <sstream>

namespace tess::builder {

namespace {

std::map<std::string, Recipe::Build>& recipes() {
    static auto& recipes = *new std::map<std::string, Recipe::Build>;
    return recipes;
}

}

Recipe::Recipe(const char* extension, Build build) {
    if (!recipes().emplace(extension, build).second) throw std::logic_error(std::string("two recipes for .") + extension);
}

Recipe::Build Recipe::find(const std::string& extension) {
    auto found = recipes().find(extension);
    return found == recipes().end() ? nullptr : found->second;
}

std::filesystem::path locate(const std::filesystem::path& project, const std::string& path) {
    return path.starts_with("samples/") ? project / path : project / "content" / path;
}

std::string Source::read(const std::string& path) {
    reads_.insert(path);
    std::ifstream stream(file(path), std::ios::binary);
    if (!stream) throw Mistake(0, "there is no file " + path);
    std::ostringstream text;
    text << stream.rdbuf();
    return text.str();
}

std::vector<std::string> Source::list(const std::string& folder, const std::string& extension) {
    std::vector<std::string> found;
    reads_.insert(folder + "/");
    std::filesystem::path place = file(folder);
    if (!std::filesystem::is_directory(place)) throw Mistake(0, "there is no folder " + folder);
    for (const auto& entry : std::filesystem::recursive_directory_iterator(place)) {
        if (entry.is_regular_file() && entry.path().extension() == "." + extension)
            found.push_back(folder + "/" + entry.path().lexically_relative(place).generic_string());
    }
    std::sort(found.begin(), found.end());
    return found;
}

}
