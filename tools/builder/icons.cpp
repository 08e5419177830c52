#include "tools/builder/atlas.h"
#include "tools/builder/svg.h"

#include <sstream>

namespace tess::builder {

namespace {

// "pixels 3": all SVG files of the folder beside it, drawn with so many pixels a unit, become one atlas.
void buildAtlas(Source& source) {
    std::istringstream words(source.text());
    std::string word;
    float pixels = 0;
    if (!(words >> word >> pixels) || word != "pixels" || pixels <= 0)
        throw Mistake(1, "an atlas says how many pixels a unit has: \"pixels 3\"");

    std::vector<AtlasPicture> icons;
    for (const std::string& path : source.list(source.stem(), "svg")) {
        source.read(path);
        icons.push_back({std::filesystem::path(path).stem().string(), decodePicture(drawSvg(source.file(path), pixels))});
    }
    writeAtlas(source, std::move(icons), pixels);
}
const Recipe atlases("atlas", buildAtlas);

}

}
