/*
 * Builds the meshes of one column from the bit sets in CubeSets, row by row. build() sends whole
 * cubes to addWhole() with a mask of their visible sides, and detailed cells to addDetailed(),
 * which passes water on to addWater(). Their faces are appended through add() to the mesh that the
 * cube's kind names. The sets choose the cells while the grid gives types and shapes, so both must
 * describe the same state of the world.
 */
#include "game/world/GeometryGenerator.h"

#include "game/world/shapes/CubeShape.h"

#include <bit>

namespace tess {

namespace {

constexpr int fullWater = 7;

// Data outside the range of shapes counts as shape 0, the same rule by which CubeSets finds whole
// cubes.
int shapeAt(const CubeGrid& grid, Cell cell) {
    int data = grid.getdata(cell.x, cell.y, cell.z);
    return data < CubeShape::count ? data : 0;
}
int typeAt(const CubeGrid& grid, Cell cell) { return grid.get(cell.x, cell.y, cell.z); }

// Appends one part of a shape. Its triangles count from the part's own first point, so they are
// shifted by the points already in the mesh: with 8 there, corner 2 becomes 10. The part's uvs are
// offsets from the tile's upper left corner.
void add(MeshArrays& mesh, const ShapePart& part, Vector3 at, int tile) {
    size_t first = mesh.positions.size(), count = part.points.size();
    mesh.positions.resize(first + count);
    mesh.uvs.resize(first + count);
    Vector2 uv = tileCorner(tile, 1);
    for (size_t i = 0; i < count; ++i) {
        mesh.positions[first + i] = at + part.points[i];
        mesh.uvs[first + i] = uv + part.uvs[i];
    }
    mesh.normals.insert(mesh.normals.end(), part.normals.begin(), part.normals.end());
    for (uint32_t corner : part.triangles) mesh.triangles.push_back(uint32_t(first) + corner);
}

// Stretches the texture of a liquid over each whole face.
void stretchTexture(MeshArrays& mesh, size_t first) {
    // Relies on four points per face and on `first` being the start of a face.
    constexpr Vector2 corners[] = {{0, 0}, {0, 1}, {1, 1}, {1, 0}};
    for (size_t i = first; i < mesh.uvs.size(); ++i) mesh.uvs[i] = corners[(i - first) % 4];
}

}

GeometryGenerator::Meshes GeometryGenerator::build(int columnX, int columnZ) const {
    Meshes meshes;
    Cell corner(columnX * columnSize, 0, columnZ * columnSize);
    // A column begins at a multiple of 16, so its 16 bits never cross into another 64-bit word:
    // column 5 begins at x 80, which is word 1, shift 16.
    int word = corner.x >> 6, shift = corner.x & 63;
    for (int y = 0; y < world_.sizeY; ++y) {
        for (int z = corner.z; z < corner.z + columnSize; ++z) {
            const uint64_t* open = cubes_.open.row(y, z) + word;
            uint64_t whole = cubes_.whole.row(y, z)[word];
            if (unsigned cubes = uint16_t(whole >> shift)) {
                // Visible faces; faces at the world's border are left out.
                unsigned sides[Side::count], any = 0;
                // A side is visible where the neighbour on that side is open. `any` collects the
                // cubes with at least one such side, so buried cubes are skipped.
                for (int side = 0; side < Side::count; ++side)
                    any |= sides[side] = cubes & unsigned(cubes_.open.beside(side, open) >> shift);
                for (; any; any &= any - 1) {
                    int x = std::countr_zero(any);
                    unsigned mask = 0;
                    // Turns the bits around, from cubes per side to sides per cube.
                    for (int side = 0; side < Side::count; ++side) mask |= (sides[side] >> x & 1) << side;
                    addWhole(meshes, corner, {corner.x + x, y, z}, mask);
                }
            }
            for (unsigned cubes = cubes_.detailed.part(corner.x, y, z); cubes; cubes &= cubes - 1)
                addDetailed(meshes, corner, {corner.x + std::countr_zero(cubes), y, z});
        }
    }
    return meshes;
}

void GeometryGenerator::addWhole(Meshes& meshes, Cell corner, Cell cell, unsigned sides) const {
    const CubeKinds::Kind& kind = (*world_.kinds)[typeAt(world_.grid, cell)];
    if (kind.mesh == CubeMesh::none) return;
    for (; sides; sides &= sides - 1) {
        int side = std::countr_zero(sides);
        add(meshes[int(kind.mesh)], CubeShape::of(0).parts[side], Vector3(cell - corner), kind.tiles[side]);
    }
}

// Decides whether a side of a detailed cell is drawn. A visible neighbour hides it only if the
// shape allows that on this side, the neighbour has the same shape, and it is of the same type or
// solid. Where the shape allows it, two transparent cubes of one type thus lose the faces between
// them, while two of different types keep them.
bool GeometryGenerator::shows(Cell cell, int type, int shape, int side) const {
    Cell next = cell + Side::offset[side];
    if (!world_.IsInWorld(next)) return false;
    int nextType = typeAt(world_.grid, next);
    CubeDrawTypes drawType = (*world_.kinds)[nextType].drawType;
    if (drawType == CubeDrawTypes::none || !CubeShape::of(shape).likeNeighbourHides[side]) return true;
    return shapeAt(world_.grid, next) != shape || (nextType != type && drawType != CubeDrawTypes::solid);
}

void GeometryGenerator::addDetailed(Meshes& meshes, Cell corner, Cell cell) const {
    int type = typeAt(world_.grid, cell), number = shapeAt(world_.grid, cell);
    const CubeKinds::Kind& kind = (*world_.kinds)[type];
    if (kind.mesh == CubeMesh::none) return;
    MeshArrays& mesh = meshes[int(kind.mesh)];
    if (kind.mesh == CubeMesh::water) return addWater(mesh, corner, cell);

    const CubeShape& shape = CubeShape::of(number);
    size_t first = mesh.positions.size();
    bool isSeen = false;
    for (int side = 0; side < Side::count; ++side) {
        if (!shows(cell, type, number, side)) continue;
        isSeen = true;
        add(mesh, shape.parts[side], Vector3(cell - corner), kind.tiles[side]);
    }
    // The faces inside the cell are needed only if some side is seen.
    if (isSeen) add(mesh, shape.parts[CubeShape::inner], Vector3(cell - corner), kind.tiles[CubeShape::inner]);
    if (kind.mesh == CubeMesh::lava && number == 0) stretchTexture(mesh, first);
}

// The distance of the water's surface from the top of the cube, at one corner. Full water pulls the corner up; otherwise the
// corner has the mean level of the cubes around it.
float GeometryGenerator::waterDrop(Cell cell, Cell towardsX, Cell towardsZ) const {
    const CubeGrid& grid = world_.grid;
    int type = typeAt(grid, cell), sum = grid.getdata(cell.x, cell.y, cell.z), count = 1;
    auto isWater = [&](Cell at) { return world_.IsInWorld(at) && typeAt(grid, at) == type; };
    if (sum == fullWater) return 0;
    // Example: level 3 here, level 4 in one of these cells and no water in the others give 7 of
    // 14, a drop of 0.5.
    for (Cell at : {cell + towardsX, cell + towardsZ, cell + towardsX + towardsZ}) {
        if (!isWater(at)) continue;
        int level = grid.getdata(at.x, at.y, at.z);
        if (level == fullWater) return 0;
        sum += level;
        ++count;
    }
    // A lone stream with water above and below keeps its full height, so its cells join without
    // gaps.
    bool isInFall = count == 1 && isWater(cell + Side::offset[Side::top]) && isWater(cell + Side::offset[Side::bottom]);
    return isInFall ? 0 : 1 - float(sum) / float(count * fullWater);
}

// The water's surface is visible from both sides.
void GeometryGenerator::addWater(MeshArrays& mesh, Cell corner, Cell cell) const {
    int type = typeAt(world_.grid, cell);
    float drops[2][2];    // by the sides +x and +z
    // The corner drops are worked out at the first visible side and kept for the others; enclosed
    // water never needs them.
    bool areKnown = false;
    for (int side = 0; side < Side::count; ++side) {
        Cell next = cell + Side::offset[side];
        if (!world_.IsInWorld(next) || !cubes_.open.has(next) || typeAt(world_.grid, next) == type) continue;
        for (int x : {0, 1}) {
            for (int z : {0, 1}) {
                if (!areKnown) drops[x][z] = waterDrop(cell, {x * 2 - 1, 0, 0}, {0, 0, z * 2 - 1});
            }
        }
        areKnown = true;
        auto first = uint32_t(mesh.positions.size());
        add(mesh, CubeShape::of(0).parts[side], Vector3(cell - corner), 0);
        for (uint32_t i = first; i < first + 4; ++i) {
            Vector3& point = mesh.positions[i];
            Vector3 at = point - Vector3(cell - corner);
            // Only the upper points move. The signs of x and z pick the corner, matching the way
            // `drops` was filled.
            if (at.y > 0) point.y -= drops[at.x > 0][at.z > 0];
        }
        stretchTexture(mesh, first);
        // Two more triangles over the same four points, wound the opposite way.
        mesh.triangles.insert(mesh.triangles.end(), {first, first + 2, first + 1, first + 2, first, first + 3});
    }
}

}
