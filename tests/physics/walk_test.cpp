#include "engine/physics/CharacterController.h"
#include "engine/physics/MeshCollider.h"
#include "tests/physics/PhysicsTest.h"

using namespace tess;

namespace {

// A landscape of cubes and slopes, as the game's worlds are made: one mesh with the outer faces only.
class Blocks {
public:
    enum Kind : char { air = ' ', cube = '#', slab = '_', slope = '/' };    // a slope rises towards +x

    void add(int x, int y, int z, Kind kind) { blocks_[{x, y, z}] = kind; }
    Kind at(int x, int y, int z) const {
        auto found = blocks_.find({x, y, z});
        return found == blocks_.end() ? air : found->second;
    }

    Asset<Mesh> mesh() const {
        std::vector<Vector3> points;
        std::vector<uint32_t> corners;
        auto face = [&](std::initializer_list<Vector3> outline) {
            uint32_t first = static_cast<uint32_t>(points.size());
            points.insert(points.end(), outline);
            for (uint32_t i = 2; i < outline.size(); ++i) corners.insert(corners.end(), {first, first + i - 1, first + i});
        };
        for (const auto& [place, kind] : blocks_) {
            auto [x, y, z] = place;
            Vector3 low(x, y, z);
            float top = kind == slab ? 0.5f : 1;
            auto at = [&](float dx, float dy, float dz) { return low + Vector3(dx, dy, dz); };
            auto open = [&](int dx, int dy, int dz) { return this->at(x + dx, y + dy, z + dz) != cube; };
            if (kind == slope) {
                face({at(0, 0, 0), at(0, 0, 1), at(1, 1, 1), at(1, 1, 0)});
                if (open(1, 0, 0)) face({at(1, 0, 0), at(1, 1, 0), at(1, 1, 1), at(1, 0, 1)});
                if (open(0, 0, -1)) face({at(0, 0, 0), at(1, 1, 0), at(1, 0, 0)});
                if (open(0, 0, 1)) face({at(0, 0, 1), at(1, 0, 1), at(1, 1, 1)});
            } else {
                if (kind == slab || open(0, 1, 0)) face({at(0, top, 0), at(0, top, 1), at(1, top, 1), at(1, top, 0)});
                if (open(-1, 0, 0)) face({at(0, 0, 0), at(0, 0, 1), at(0, top, 1), at(0, top, 0)});
                if (open(1, 0, 0)) face({at(1, 0, 0), at(1, top, 0), at(1, top, 1), at(1, 0, 1)});
                if (open(0, 0, -1)) face({at(0, 0, 0), at(0, top, 0), at(1, top, 0), at(1, 0, 0)});
                if (open(0, 0, 1)) face({at(0, 0, 1), at(1, 0, 1), at(1, top, 1), at(0, top, 1)});
            }
            if (open(0, -1, 0)) face({at(0, 0, 0), at(1, 0, 0), at(1, 0, 1), at(0, 0, 1)});
        }
        return meshOf(std::move(points), std::move(corners));
    }

private:
    std::map<std::tuple<int, int, int>, Kind> blocks_;
};

class WalkTest : public PhysicsTest {
protected:
    void build(const Blocks& blocks) { solid<MeshCollider>("world", {0, 0, 0}, 8).setMesh(blocks.mesh()); }

    CharacterController& character(Vector3 feet) { return solid<CharacterController>("character", feet, 9); }

    // As the game moves an avatar: it keeps its speed and falls by itself.
    void walk(CharacterController& character, Vector3 speed, float seconds, float frame = 1 / 60.f) {
        for (float time = 0; time < seconds - frame / 2; time += frame) {
            clock::beginFrame(frame);
            MoveFlags flags = character.move((speed + up * fall_) * frame);
            if (flags.below) fall_ = 0;
            fall_ -= 15 * frame;
        }
    }

    float fall_ = 0;
};

}

TEST_F(WalkTest, ItCrossesSeamsStepsAndSlopesAtFullSpeed) {
    //  _   height 0.5 on top of the ground; the row looks like   ___/‾‾\_..
    Blocks blocks;
    for (int x = 0; x < 40; ++x) {
        for (int z = 0; z < 5; ++z) {
            blocks.add(x, 0, z, Blocks::cube);
            if (x == 10) blocks.add(x, 1, z, Blocks::slab);
            if (x >= 11 && x < 15) blocks.add(x, 1, z, Blocks::cube);
            if (x == 15) blocks.add(x, 1, z, Blocks::slab);
            if (x == 20) blocks.add(x, 1, z, Blocks::slope);
            if (x > 20 && x < 25) blocks.add(x, 1, z, Blocks::cube);
            if (x == 23) blocks.add(x, 2, z, Blocks::slab);
        }
    }
    build(blocks);
    for (float frame : {1 / 30.f, 1 / 60.f, 1 / 500.f}) {
        CharacterController& walker = character({2, 1.5f, 2.3f});
        walk(walker, {0, 0, 0}, 1, frame);
        EXPECT_NEAR(walker.transform().position().y, 1, 2e-3f);
        float x = walker.transform().position().x;
        for (int second = 1; second <= 6; ++second) {
            walk(walker, {5, 0, 0}, 1, frame);
            EXPECT_NEAR(walker.transform().position().x, x + 5, 0.05f) << "second " << second << ", frames of " << frame;
            EXPECT_NEAR(walker.transform().position().z, 2.3f, 1e-3f);
            x = walker.transform().position().x;
        }
        destroy(walker.object());
        this->frame();
    }
}
