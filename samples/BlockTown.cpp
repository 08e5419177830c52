/*
 * Builds a block world once, when the component is created, and leaves it as child objects with
 * meshes and colliders. Everything works on two flat arrays of the same layout, one for the kind
 * of each cube and one for its light, both addressed by index(). Hills and fills write kinds, the
 * light pass reads them, and the mesh pass reads both. The six entries of faces serve the light as
 * directions to spread and the meshes as sides to draw.
 */
#include "samples/BlockTown.h"

#include "engine/graphics/Material.h"
#include "engine/graphics/MeshRenderer.h"
#include "engine/physics/MeshCollider.h"
#include "engine/scene/Object.h"
#include "engine/scene/layers.h"

#include <algorithm>
#include <cmath>

namespace tess::samples {

// The corners of a side as its front sees them: lower left, upper left, upper right, lower right.
struct BlockTown::Face {
    glm::ivec3 out, up, right;
};

// Up and right must lie in the plane of the side and keep their turning sense, since addFace()
// takes corners and triangle order from them. For the first entry, the top, up is +z and right is
// +x.
const BlockTown::Face BlockTown::faces[6] = {{{0, 1, 0}, {0, 0, 1}, {1, 0, 0}},  {{0, -1, 0}, {0, 0, 1}, {-1, 0, 0}},
                                             {{0, 0, 1}, {0, 1, 0}, {-1, 0, 0}}, {{0, 0, -1}, {0, 1, 0}, {1, 0, 0}},
                                             {{1, 0, 0}, {0, 1, 0}, {0, 0, 1}},  {{-1, 0, 0}, {0, 1, 0}, {0, 0, -1}}};

void Fill::describe(Describe<Fill>& fill) {
    fill.field("from", &Fill::from).field("to", &Fill::to).field("of", &Fill::of).field("hollow", &Fill::hollow);
}

void BlockTown::describe(Describe<BlockTown>& town) {
    town.field("texture", &BlockTown::texture)
        .field("size", &BlockTown::size)
        .field("hills", &BlockTown::hills)
        .field("fill", &BlockTown::fills);
}

// The order matters: fills come after the hills, so they can cut into them, light needs the
// finished cubes, and the chunks bake that light into their colours.
void BlockTown::created() {
    size_ = glm::ivec3(size);
    cubes_.assign(size_t(size_.x) * size_.y * size_.z, 0);
    raiseHills();
    for (const Fill& next : fills) fill(next);
    spreadLight();
    for (int x = 0; x < size_.x; x += chunk) {
        for (int z = 0; z < size_.z; z += chunk) buildChunk(x, z);
    }
}

bool BlockTown::isInside(glm::ivec3 at) const {
    return glm::all(glm::greaterThanEqual(at, glm::ivec3(0))) && glm::all(glm::lessThan(at, size_));
}

// Gives the number of a kind and registers it at first use. kinds_ and tiles_ grow together, so
// one number fits both; "air" is there from the start as 0, which isSolid() takes as empty. An
// unknown name throws.
uint8_t BlockTown::kindOf(const std::string& name) {
    auto known = std::find(kinds_.begin(), kinds_.end(), name);
    if (known != kinds_.end()) return uint8_t(known - kinds_.begin());
    int tile = texture->numberOf(name);
    if (tile < 0) throw std::invalid_argument("there is no tile \"" + name + "\"");
    auto side = [&](const char* which) {
        int special = texture->numberOf(name + which);
        return special < 0 ? tile : special;
    };
    kinds_.push_back(name);
    tiles_.push_back({tile, side(" side"), side(" bottom")});
    return uint8_t(kinds_.size() - 1);
}

void BlockTown::fill(const Fill& fill) {
    uint8_t kind = kindOf(fill.of);
    // The corners may come in any order and are cut to the world: in a world 64 wide, x from 70 to
    // 60 becomes 60 to 63. Walls are judged after the cut, so a hollow box that sticks out gets
    // its wall at the border.
    glm::ivec3 low = glm::max(glm::ivec3(glm::min(fill.from, fill.to)), glm::ivec3(0));
    glm::ivec3 high = glm::min(glm::ivec3(glm::max(fill.from, fill.to)), size_ - 1);
    for (int y = low.y; y <= high.y; ++y) {
        for (int z = low.z; z <= high.z; ++z) {
            for (int x = low.x; x <= high.x; ++x) {
                glm::ivec3 at(x, y, z);
                bool isWall = glm::any(glm::equal(at, low)) || glm::any(glm::equal(at, high));
                // The inside of a hollow fill is emptied, not left as it was.
                cubes_[index(at)] = fill.hollow && !isWall ? 0 : kind;
            }
        }
    }
}

void BlockTown::raiseHills() {
    if (hills <= 0) return;
    uint8_t grass = kindOf("grass"), dirt = kindOf("dirt"), stone = kindOf("stone");
    for (int z = 0; z < size_.z; ++z) {
        for (int x = 0; x < size_.x; ++x) {
            float edge = float(std::min({x, z, size_.x - 1 - x, size_.z - 1 - z}));
            float wave = std::sin(x * 0.31f) * std::cos(z * 0.27f) + std::sin(x * 0.13f + z * 0.17f) * 1.5f;
            // With hills at 6, a column 6 cubes from the edge rises 3 plus 0.57 of the wave. From
            // 14 cubes inwards nothing is left of either, and the ground is one layer at y 0.
            float rise = std::max(0.f, hills * (1 - edge / 12) + wave * std::max(0.f, 1 - edge / 14));
            int height = std::min(int(rise), size_.y - 1);
            // Height 6 gives dirt at 0 to 4, stone at 5 and grass at 6; height 9 has stone from 5
            // to its top.
            for (int y = 0; y <= height; ++y)
                cubes_[index({x, y, z})] = y == height && height < 7 ? grass : y > 4 ? stone : dirt;
        }
    }
}

// Falls straight down from the sky, and loses a step for each cube that it goes sideways or under a roof.
void BlockTown::spreadLight() {
    light_.assign(cubes_.size(), 0);
    std::vector<glm::ivec3> edge;
    for (int z = 0; z < size_.z; ++z) {
        for (int x = 0; x < size_.x; ++x) {
            for (int y = size_.y - 1; y >= 0 && !isSolid({x, y, z}); --y) {
                light_[index({x, y, z})] = fullLight;
                edge.push_back({x, y, z});
            }
        }
    }
    // The list grows while it is walked, hence the index. All sources start at 15, so cubes are
    // reached in order of falling light and the first visit is the brightest. Sideways light goes
    // 13, 11 and so on down to 1, where next turns negative and the spread ends.
    for (size_t i = 0; i < edge.size(); ++i) {
        int next = light_[index(edge[i])] - 2;
        for (const Face& way : faces) {
            glm::ivec3 at = edge[i] + way.out;
            if (!isInside(at) || isSolid(at) || light_[index(at)] >= next) continue;
            light_[index(at)] = uint8_t(next);
            edge.push_back(at);
        }
    }
}

void BlockTown::buildChunk(int left, int near) {
    MeshArrays mesh;
    glm::ivec3 from(left, 0, near);
    for (int y = 0; y < size_.y; ++y) {
        for (int z = near; z < std::min(near + chunk, size_.z); ++z) {
            for (int x = left; x < std::min(left + chunk, size_.x); ++x) {
                glm::ivec3 at(x, y, z);
                if (!isSolid(at)) continue;
                for (const Face& face : faces) {
                    glm::ivec3 before = at + face.out;
                    // Sides on the border of the world are left out. The cube in front is thus
                    // known to be open, which addFace() relies on.
                    if (isInside(before) && !isSolid(before)) addFace(mesh, at, face, from);
                }
            }
        }
    }
    if (mesh.positions.empty()) return;
    Object& object = this->object().addChild("Chunk");
    object.transform().setLocalPosition(from);
    object.setLayer(layerByName("World"));
    MeshRenderer& renderer = object.add<MeshRenderer>();
    renderer.mesh = make<Mesh>(std::move(mesh));
    renderer.setMaterial(make<Material>(texture));
    object.add<MeshCollider>().setMesh(renderer.mesh);
}

void BlockTown::addFace(MeshArrays& mesh, glm::ivec3 at, const Face& face, glm::ivec3 from) {
    const std::array<int, 3>& tiles = tiles_[cubes_[index(at)]];
    int tile = tiles[face.out.y > 0 ? 0 : face.out.y < 0 ? 2 : 1], row = texture->tilesInRow;
    // Tiles count from the top left, while v is taken from the bottom: with 16 in a row, tile 18
    // is column 2 of the second row, so its corner is (2/16, 14/16).
    Vector2 size(1.f / row), corner = Vector2(tile % row, row - 1 - tile / row) * size;
    uint32_t first = uint32_t(mesh.positions.size());
    for (glm::ivec2 side : {glm::ivec2(0, 0), glm::ivec2(0, 1), glm::ivec2(1, 1), glm::ivec2(1, 0)}) {
        glm::ivec3 along = face.right * (side.x * 2 - 1), up = face.up * (side.y * 2 - 1), before = at + face.out;
        // From the middle of the cube, half a step along each of the three directions ends on a
        // corner, relative to the chunk because its object stands at that place.
        mesh.positions.push_back(Vector3(at - from) + 0.5f + (Vector3(face.out) + Vector3(along) + Vector3(up)) * 0.5f);
        mesh.normals.push_back(face.out);
        mesh.uvs.push_back(corner + Vector2(side) * size);
        // The light around the corner, and a little less for each cube that stands beside it.
        float light = 0;
        int open = 0;
        for (glm::ivec3 cube : {before, before + along, before + up, before + along + up}) {
            if (isSolid(cube)) continue;
            light += lightAt(cube);
            ++open;
        }
        // The cube in front is open, so open is at least 1. Two open cubes in full light give 1 *
        // (1 - 0.32) = 0.68.
        light = light / open * (1 - 0.16f * (4 - open));
        mesh.colors.push_back(toBytes({light, light, light, 1}));
    }
    for (uint32_t corner : {0, 1, 2, 2, 3, 0}) mesh.triangles.push_back(first + corner);
}

}
