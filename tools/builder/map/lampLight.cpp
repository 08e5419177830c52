#include "tools/builder/map/lampLight.h"

#include <algorithm>
#include <vector>

namespace tess::builder {

namespace {

// Lamps of one colour, as white ones.
struct Group {
    Vector3 color;
    std::vector<CubeLight> lamps;
};

std::vector<Group> byColor(std::span<const CubeLight> lamps) {
    std::vector<Group> groups;
    for (const CubeLight& lamp : lamps) {
        const float bright = std::max({lamp.color.r, lamp.color.g, lamp.color.b});
        if (bright <= 0) continue;
        const Vector3 color = Vector3(lamp.color.r, lamp.color.g, lamp.color.b) / bright;
        auto group = std::ranges::find(groups, color, &Group::color);
        if (group == groups.end()) group = groups.insert(group, {color, {}});
        group->lamps.push_back({lamp.position, {bright, bright, bright, 1}});
    }
    return groups;
}

}

void lightInColor(CubeWorld& world, const CubeSets& cubes, std::span<const CubeLight> lamps, int sky) {
    auto dark = [&] { return LightData(world.sizeX, world.sizeY, world.sizeZ); };
    LightData red = dark(), green = dark(), blue = dark();
    for (const Group& group : byColor(lamps)) {
        lightWorld(world, cubes, group.lamps, sky);
        for (int y = 0; y < world.sizeY; ++y) {
            for (int z = 0; z < world.sizeZ; ++z) {
                for (int x = 0; x < world.sizeX; ++x) {
                    const Vector3 light = group.color * float(world.lightR.get(x, y, z)) + 8.f;    // rounded to steps of 16
                    auto add = [&](LightData& to, float more) { to.set(x, y, z, std::max(to.get(x, y, z), int(more))); };
                    add(red, light.r);
                    add(green, light.g);
                    add(blue, light.b);
                }
            }
        }
    }
    lightWorld(world, cubes, {}, sky);
    world.lightR = std::move(red);
    world.lightG = std::move(green);
    world.lightB = std::move(blue);
}

}
