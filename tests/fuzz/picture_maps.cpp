#include "engine/base/Log.h"
#include "game/world/cellRules.h"

using namespace tess;

// Reads the input as the cubes and tables of a map that is kept in a picture.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    setLogEcho(LogEcho::nothing);
    constexpr size_t pixels = 1024 * 1024;
    Bytes picture(pixels * 4);
    size = std::min(size, pixels / 2);
    for (size_t at : {size_t(0), pixels * 3 / 2, pixels * 2}) std::copy_n(data, size, &picture[at]);
    readPixelMap(picture, std::make_shared<const CubeKinds>(List<BlockType>(512)));
    return 0;
}
