#pragma once

#include "game/world/PhysData.h"
#include "tools/builder/map/MapPlan.h"

#include <vector>

namespace tess::builder {

// The free room for an avatar's body on a map. Places are half a cube apart, so each passage that is a cube wide contains
// one. Heights are those of the avatar's soles, in eighths of a cube from the bottom of the world.
class Spaces {
public:
    static constexpr int inCube = 8, crouching = 10, standing = 15;
    static constexpr int sky = 1 << 20;
    static constexpr float none = -2, asOneJumps = -1;    // leaps

    // An obstacle besides cubes.
    struct Box {
        Matrix4 pose;
        Vector3 center, size;
    };
    // Cells of a lift.
    struct Shaft {
        Cell from, to;
    };
    Spaces(const MapPlan& plan, const PhysData& matter, const std::vector<Box>& boxes, const std::vector<Shaft>& shafts);

    // The heights over one place between which a crouching body moves freely.
    struct Space {
        int x, z;    // of the place
        int low, high;
        int holdLow = 0, holdHigh = -1;    // between these heights the avatar swims, climbs or is lifted
        float leap = none;                 // metres a second at which it leaves that range upwards
        bool hasGround() const { return low > 0; }
        bool holds() const { return holdHigh >= holdLow; }
    };
    const std::vector<Space>& all() const { return spaces_; }
    const Space& operator[](int space) const { return spaces_[size_t(space)]; }

    // Numbers of the spaces over a place, from the lowest one to before the last one.
    struct Range {
        int first, last;
    };
    Range over(int x, int z) const;
    bool isInside(int x, int z) const { return x >= 0 && z >= 0 && x < wide_ && z < deep_; }

    int at(Vector3 soles) const;         // the space of an avatar that is put there; −1 without room
    Vector3 placeOf(int space) const;    // in the world, on its ground

private:
    size_t columnAt(int u, int v) const { return size_t(u * deep_ * 2 + v) * size_t(tall_); }
    void add(const MapPlan& plan);
    void add(const Box& box);
    void measure(int x, int z);
    void addSpace(Space space);
    float leapAt(int x, int z, int height) const;

    int wide_, deep_, tall_;        // places, places, cubes
    std::vector<uint8_t> solid_;    // columns of cubes, a bit for each height
    const PhysData& matter_;
    std::vector<Shaft> shafts_;
    std::vector<int> firsts_;
    std::vector<Space> spaces_;
};

}
