#include "tools/builder/svg.h"

#include "tools/builder/Recipe.h"

#include <cstdio>
#include <memory>

namespace tess::builder {

Bytes drawSvg(const std::filesystem::path& svg, float pixelsPerUnit) {
    std::string file = svg.string(), quoted;
    for (char c : file) quoted += c == '\'' ? "'\\''" : std::string(1, c);
    std::string command = "rsvg-convert --zoom " + std::to_string(pixelsPerUnit) + " -- '" + quoted + "'";
    std::unique_ptr<FILE, int (*)(FILE*)> pipe(popen(command.c_str(), "r"), pclose);
    Bytes png;
    for (uint8_t part[65536]; size_t count = fread(part, 1, sizeof part, pipe.get());)
        png.insert(png.end(), part, part + count);
    if (pclose(pipe.release()) != 0) throw Mistake(0, svg.filename().string() + " can't be drawn");
    return png;
}

namespace {

// Drawings of the folder "pictures" are textures of their own; others are parts of atlases. With shape-rendering="crispEdges"
// they keep sharp pixels, however large they are shown.
const Recipe pictures("svg", [](Source& source) {
    if (!source.path().starts_with("pictures/")) return;
    const bool isSharp = source.text().find("shape-rendering=\"crispEdges\"") != std::string::npos;
    source.write(isSharp ? "pixels" : "png", drawSvg(source.file(source.path()), 1));
});

}

}
