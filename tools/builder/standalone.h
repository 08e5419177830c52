#pragma once

#include "engine/assets/TextFile.h"
#include "tools/builder/Recipe.h"

namespace tess::builder {

// Reads a resource and those that it names, as far as all of them are text files: models, skins, tiles. Throws Mistake for
// others, and when it is of another kind.
Asset<Resource> standalone(Source& source, const std::string& path);

template<class T>
Asset<T> standalone(Source& source, const std::string& path) {
    Asset<T> found = standalone(source, path).as<T>();
    if (!found) throw Mistake(0, path + " is of another kind");
    return found;
}

}
