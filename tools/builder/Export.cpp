#include "tools/builder/Export.h"

namespace tess::builder {

namespace {

std::vector<const Export*>& exports() {
    static std::vector<const Export*> exports;
    return exports;
}

}

Export::Export(const char* file, Write write) : file(file), write(write) { exports().push_back(this); }
const std::vector<const Export*>& Export::all() { return exports(); }

}
