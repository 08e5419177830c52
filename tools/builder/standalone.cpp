/*
 * Reads a resource from its XML text outside of the game's own loading. Resources that it names
 * come back through TextFiles::asset to standalone, and the first problem ends it all with a
 * Mistake.
 */
#include "tools/builder/standalone.h"

namespace tess::builder {

namespace {

class TextFiles final : public FileSurroundings {
public:
    explicit TextFiles(Source& source) : source_(source) {}
    Asset<Resource> asset(const std::string& path, const Type&) override { return standalone(source_, path); }
    void problem(const Problem& problem) override { throw Mistake(0, problem.message()); }

private:
    Source& source_;
};

}

Asset<Resource> standalone(Source& source, const std::string& path) {
    TextFiles around(source);
    return readResource(source.read(path + ".xml"), path, around);
}

}
