#pragma once

#include "engine/graphics/Mesh.h"

#include <array>
#include <map>

namespace tess {

// A landscape of blocks, as the game's worlds are made: one mesh with the faces that are not covered by a whole cube. A
// block is given by how high its four upper corners are: those at (0, 0), (1, 0), (1, 1) and (0, 1) in x and z.
class BlockGround {
public:
    using Block = std::array<float, 4>;
    static constexpr Block cube{1, 1, 1, 1}, slab{0.5f, 0.5f, 0.5f, 0.5f};
    static constexpr Block slopeEast{0, 1, 1, 0}, slopeWest{1, 0, 0, 1}, slopeNorth{0, 0, 1, 1},
        slopeSouth{1, 1, 0, 0};    // up to there
    static constexpr Block cornerOut{0, 0, 1, 0}, cornerIn{1, 0, 1, 1};

    void set(int x, int y, int z, Block block) { blocks_[{x, y, z}] = block; }
    void clear(int x, int y, int z) { blocks_.erase({x, y, z}); }
    void fill(glm::ivec3 low, glm::ivec3 high, Block block) {
        for (int x = low.x; x <= high.x; ++x)
            for (int y = low.y; y <= high.y; ++y)
                for (int z = low.z; z <= high.z; ++z) set(x, y, z, block);
    }

    bool contains(Vector3 point) const {
        Vector3 cell = glm::floor(point), in = point - cell;
        const Block* block = find(int(cell.x), int(cell.y), int(cell.z));
        if (!block) return false;
        const Block& h = *block;    // two triangles, split from (0, 0) to (1, 1)
        float top = in.x > in.z ? h[0] + (h[1] - h[0]) * in.x + (h[2] - h[1]) * in.z
                                : h[0] + (h[3] - h[0]) * in.z + (h[2] - h[3]) * in.x;
        return in.y < top;
    }

    Asset<Mesh> mesh() const {
        std::vector<Vector3> points;
        std::vector<uint32_t> corners;
        auto face = [&](std::initializer_list<Vector3> outline) {
            uint32_t first = static_cast<uint32_t>(points.size());
            points.insert(points.end(), outline);
            for (uint32_t i = 2; i < outline.size(); ++i) corners.insert(corners.end(), {first, first + i - 1, first + i});
        };
        constexpr std::array<glm::ivec2, 4> around{{{0, 0}, {1, 0}, {1, 1}, {0, 1}}},
            beside{{{0, -1}, {1, 0}, {0, 1}, {-1, 0}}};
        for (const auto& [place, block] : blocks_) {
            auto [x, y, z] = place;
            auto corner = [&, x = x, y = y, z = z](int i, float height) {
                return Vector3(x + around[i % 4].x, y + height, z + around[i % 4].y);
            };
            auto top = [&, &block = block](int i) { return corner(i, block[i % 4]); };
            auto covered = [&, x = x, y = y, z = z](int dx, int dy, int dz) {
                const Block* next = find(x + dx, y + dy, z + dz);
                return next && *next == cube;
            };
            if (block != cube || !covered(0, 1, 0)) {
                face({top(0), top(2), top(1)});
                face({top(0), top(3), top(2)});
            }
            for (int i = 0; i < 4; ++i) {
                if (!covered(beside[i].x, 0, beside[i].y)) face({corner(i, 0), top(i), top(i + 1), corner(i + 1, 0)});
            }
            if (!covered(0, -1, 0)) face({corner(0, 0), corner(1, 0), corner(2, 0), corner(3, 0)});
        }
        auto mesh = make<Mesh>();
        mesh->setPositions(std::move(points));
        mesh->setTriangles(std::move(corners));
        return mesh;
    }

private:
    const Block* find(int x, int y, int z) const {
        auto found = blocks_.find({x, y, z});
        return found == blocks_.end() ? nullptr : &found->second;
    }
    std::map<std::tuple<int, int, int>, Block> blocks_;
};

}
