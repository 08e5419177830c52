#pragma once

#include "engine/assets/TextFile.h"
#include "tools/builder/Recipe.h"

#include <filesystem>
#include <map>
#include <set>
#include <string>
#include <vector>

namespace tess::builder {

// Turns the content of a project into bundles. Parts that did not change since the last time are taken from the output
// folder; a new builder builds everything again, since it holds all rules and all classes.
class Builder {
public:
    Builder(std::filesystem::path project, std::filesystem::path output);

    // False when there were mistakes; then the bundles stay as they were.
    bool build();
    const std::vector<Problem>& problems() const { return problems_; }
    size_t builtCount() const { return builtCount_; }

private:
    // The results of a source and the files it read, as the last run noted them.
    struct Made {
        std::map<std::string, std::string> reads;    // path to stamp
        std::vector<std::string> results;
    };

    void findSources();
    void readState();
    void writeState() const;
    std::string stampOf(const std::string& path) const;
    bool isUpToDate(const std::string& path) const;
    void runRecipes(const std::vector<std::string>& paths);
    void checkTexts();
    void pack();
    void report(const std::string& path, int line, const std::string& text);

    std::filesystem::path project_, output_;
    std::vector<std::string> sources_, texts_;
    std::map<std::string, Made> made_;
    std::string version_;
    std::vector<Problem> problems_;
    size_t builtCount_ = 0;
};

}
