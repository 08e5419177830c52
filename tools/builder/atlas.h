#pragma once

#include "engine/graphics/Picture.h"
#include "tools/builder/Recipe.h"

namespace tess::builder {

struct AtlasPicture {
    std::string name;
    Picture picture;
    int x = 0, y = 0;       // in the atlas
    bool isWhite = true;    // then it takes the colour of texts
};

// Packs the pictures into one texture and writes them as the sprites of `source`.
void writeAtlas(Source& source, std::vector<AtlasPicture> pictures, float pixelsPerUnit);

}
