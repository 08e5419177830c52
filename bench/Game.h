#pragma once

#include "engine/app/App.h"

#include <filesystem>

namespace tess::bench {

// Options for a game that runs inside the bench.
inline App::Options offscreenGame() {
    const std::filesystem::path here = std::filesystem::read_symlink("/proc/self/exe").parent_path();
    App::Options options;
    options.content = here / "content";
    options.settings = here / "bench-settings";
    options.scene = "samples/hello";
    options.offscreen = true;
    return options;
}

}
