#include "engine/base/Log.h"
#include "engine/base/compress.h"
#include "game/world/GeometryGenerator.h"
#include "game/world/MapFile.h"
#include "game/world/cubePhysics.h"
#include "game/world/lighting.h"
#include "game/world/vertexLight.h"

using namespace tess;

namespace {

std::shared_ptr<const CubeKinds> kit() {
    List<BlockType> types(512);
    for (int type = 64; type < 75; ++type) types[type].atlas = 1;
    for (int item = 0; item < 100; ++item) types[155 + item] = {1, item, 0};
    return std::make_shared<const CubeKinds>(types);
}

// Cubes come in arrays of thousands: 254, n and a value stand for 64 n of them.
Bytes unpack(ByteView bytes) {
    Bytes content;
    for (size_t i = 0; i < bytes.size(); ++i) {
        if (bytes[i] == 254 && i + 2 < bytes.size()) {
            content.insert(content.end(), bytes[i + 1] * 64, bytes[i + 2]);
            i += 2;
        } else {
            content.push_back(bytes[i]);
        }
    }
    return content;
}

void build(CubeWorld world) {
    if (world.sizeX * world.sizeY * world.sizeZ > 10'000) return;
    CubeSets cubes(world);
    CubeLight lamp{{3, 3, 3}, {1, 1, 1, 1}};
    lightWorld(world, cubes, {&lamp, 1});
    bakePhysics(world, {});
    GeometryGenerator generator(world, cubes);
    for (int x = 0; x < world.sizeX / 16; ++x) {
        for (int z = 0; z < world.sizeZ / 16; ++z) {
            for (MeshArrays& mesh : generator.build(x, z)) lightMesh(mesh, world, {x * 16, 0, z * 16}, 2);
        }
    }
}

}

// The first byte says what the others are: a file as it comes, or the content of one, in most runs of a small one.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    static const auto kinds = kit();
    setLogEcho(LogEcho::nothing);
    if (!size) return 0;
    ByteView bytes(data + 1, size - 1);
    try {
        if (*data == 0) {
            build(readMap(bytes, kinds).world);
        } else {
            Bytes content = unpack(bytes);
            for (size_t i = 2; i < 5 && i < content.size() && *data > 1; ++i) content[i] &= 31;
            build(readMap(deflate(content), kinds).world);
        }
    } catch (const std::runtime_error&) {
    }
    return 0;
}
