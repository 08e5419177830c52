#pragma once

#include "engine/assets/TextFile.h"

#include <filesystem>
#include <string>
#include <vector>

namespace tess::builder {

// A file beside the bundles, made from the content as a whole once all of it is known to be right: for programs that have
// no content themselves.
//
//     static const Export prices("prices.json", writePrices);
class Export {
public:
    // The text of the file; empty for a project that has nothing to tell there.
    using Write = std::string (*)(FileSurroundings& content, const std::filesystem::path& project);
    Export(const char* file, Write write);
    static const std::vector<const Export*>& all();

    const char* const file;
    const Write write;
};

}
