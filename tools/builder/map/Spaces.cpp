/*
 * Finds the ranges of height at which a crouching body has room over each place of a map, and
 * where in them matter or a lift holds it. The constructor does all the work: it marks cubes and
 * boxes as bits in fine columns, then measure() splits the heights of each place into spaces.
 * Later calls only read the lists. A cube is four columns and two places wide and eight heights
 * tall.
 */
#include "tools/builder/map/Spaces.h"

#include "game/world/shapes/CubeShape.h"

#include <algorithm>
#include <cmath>

namespace tess::builder {

namespace {

constexpr int inCube = Spaces::inCube, quarters = 4;

// Metres a second at which an avatar leaves that matter upwards.
float leapFrom(CubePhys matter) {
    // Matter that holds nobody gives none. For asOneJumps the speed is left to whoever asks, as it
    // depends on the jumper.
    switch (matter) {
    case CubePhys::water: return 7.5f;
    case CubePhys::ledder: return 6;
    case CubePhys::liftOn: return 11;
    case CubePhys::lava: return Spaces::asOneJumps;
    default: return Spaces::none;
    }
}

// The heights at which a shape is solid, for each column of it.
using Filling = std::array<uint8_t, quarters * quarters>;

// A line upwards goes in and out through the faces of a shape in turn.
uint8_t fillingAt(const CubeShape& shape, float x, float z) {
    // Heights at which the upright line through x and z meets a triangle. The shape has to be
    // closed, or the count of crossings says nothing about inside and outside.
    std::vector<float> crossings;
    for (const ShapePart& part : shape.parts) {
        for (size_t i = 0; i < part.triangles.size(); i += 3) {
            const Vector3 &a = part.points[part.triangles[i]], &b = part.points[part.triangles[i + 1]],
                          &c = part.points[part.triangles[i + 2]];
            const float area = (b.x - a.x) * (c.z - a.z) - (c.x - a.x) * (b.z - a.z);
            // Seen from above an upright face has no area. It is skipped, as the divisions below
            // need one.
            if (std::abs(area) < 1e-5f) continue;
            const float second = ((x - a.x) * (c.z - a.z) - (c.x - a.x) * (z - a.z)) / area;
            const float third = ((b.x - a.x) * (z - a.z) - (x - a.x) * (b.z - a.z)) / area;
            if (second >= 0 && third >= 0 && second + third <= 1)
                crossings.push_back(a.y + (b.y - a.y) * second + (c.y - a.y) * third);
        }
    }
    uint8_t filling = 0;
    for (int height = 0; height < inCube; ++height) {
        // The middle of each eighth is tested, from −0.4375 to 0.4375. A slab from −0.5 to 0 has
        // one crossing below heights 0 to 3 and two below the others, so its filling is 15.
        const float y = (float(height) + 0.5f) / inCube - 0.5f;
        if (std::ranges::count_if(crossings, [&](float crossing) { return crossing < y; }) % 2)
            filling |= uint8_t(1 << height);
    }
    return filling;
}

const std::array<Filling, CubeShape::count>& fillings() {
    static const auto known = [] {
        std::array<Filling, CubeShape::count> all{};
        for (int shape = 0; shape < CubeShape::count; ++shape) {
            for (int u = 0; u < quarters; ++u) {
                for (int v = 0; v < quarters; ++v) {
                    // A little beside the middle, where no two triangles meet.
                    auto place = [](int column) { return (float(column) + 0.51f) / quarters - 0.5f; };
                    // The extra 0.003 also keeps columns with u = v off the diagonal, where both
                    // places would otherwise be equal.
                    all[size_t(shape)][size_t(u * quarters + v)] =
                        fillingAt(CubeShape::of(shape), place(u), place(v) + 0.003f);
                }
            }
        }
        return all;
    }();
    return known;
}

}

// Cubes must go in before boxes, because they overwrite a column's byte while boxes only add bits
// to it. Both must be in before measure() reads them. The matter is kept as a reference.
Spaces::Spaces(const MapPlan& plan, const PhysData& matter, const std::vector<Box>& boxes, const std::vector<Shaft>& shafts)
    : wide_(plan.world.sizeX * 2),
      deep_(plan.world.sizeZ * 2),
      tall_(plan.world.sizeY),
      solid_(size_t(wide_ * 2) * size_t(deep_ * 2) * size_t(tall_)),
      matter_(matter),
      shafts_(shafts) {
    add(plan);
    for (const Box& box : boxes) add(box);
    for (int x = 0; x < wide_; ++x) {
        for (int z = 0; z < deep_; ++z) {
            // Spaces of one place lie together, and places follow each other with z running
            // fastest, which over() relies on.
            firsts_.push_back(int(spaces_.size()));
            measure(x, z);
        }
    }
    // One more entry, so that the last place has an end too.
    firsts_.push_back(int(spaces_.size()));
}

void Spaces::add(const MapPlan& plan) {
    const CubeWorld& world = plan.world;
    for (int x = 0; x < world.sizeX; ++x) {
        for (int z = 0; z < world.sizeZ; ++z) {
            for (int y = 0; y < world.sizeY; ++y) {
                const int type = world.grid.get(x, y, z);
                const CubeDrawTypes drawn = (*world.kinds)[type].drawType;
                if (drawn != CubeDrawTypes::solid && drawn != CubeDrawTypes::transparent) continue;
                const int shape = world.grid.getdata(x, y, z);
                // Numbers beyond the known shapes are treated as shape 0.
                const Filling& filling = fillings()[size_t(shape < CubeShape::count ? shape : 0)];
                for (int u = 0; u < quarters; ++u) {
                    for (int v = 0; v < quarters; ++v)
                        solid_[columnAt(x * quarters + u, z * quarters + v) + size_t(y)] = filling[size_t(u * quarters + v)];
                }
            }
        }
    }
}

// A box thinner than a column fills the whole column.
void Spaces::add(const Box& box) {
    // Half the size of one column step. Taking at least this much lets a thin box still meet the
    // middle of some column.
    const Vector3 half = box.size * 0.5f, least(0.5f / quarters, 0.5f / inCube, 0.5f / quarters);
    Vector3 low(1e9f), high(-1e9f);
    for (int corner = 0; corner < 8; ++corner) {
        const Vector3 side(corner & 1 ? 1 : -1, corner & 2 ? 1 : -1, corner & 4 ? 1 : -1);
        const Vector3 place(box.pose * Vector4(box.center + half * side, 1));
        low = glm::min(low, place);
        high = glm::max(high, place);
    }
    const Matrix4 toBox = glm::inverse(box.pose);
    const Vector3 counts(quarters, inCube, quarters), limits(wide_ * 2, tall_ * inCube, deep_ * 2);
    // One step more on each side makes up for rounding and for thin boxes. The exact test is done
    // below, in the box's own space, so turned boxes fill only what they cover.
    const Cell first(glm::clamp((low + 0.5f) * counts - 1.f, Vector3(0), limits)),
        last(glm::clamp((high + 0.5f) * counts + 1.f, Vector3(0), limits));
    for (int u = first.x; u < last.x; ++u) {
        for (int v = first.z; v < last.z; ++v) {
            for (int height = first.y; height < last.y; ++height) {
                const Vector3 place = (Vector3(u, height, v) + 0.5f) / counts - 0.5f;
                const Vector3 away = glm::abs(Vector3(toBox * Vector4(place, 1)) - box.center);
                if (glm::all(glm::lessThanEqual(away, glm::max(half, least))))
                    solid_[columnAt(u, v) + size_t(height / inCube)] |= uint8_t(1 << height % inCube);
            }
        }
    }
}

// A body is three columns wide.
void Spaces::measure(int x, int z) {
    std::vector<uint8_t> filled(size_t(tall_), 0);
    // Place x covers columns 2x to 2x + 2, so neighbouring places share one. At the far edge of
    // the world the missing column is left out.
    for (int u = x * 2; u <= std::min(x * 2 + 2, wide_ * 2 - 1); ++u) {
        for (int v = z * 2; v <= std::min(z * 2 + 2, deep_ * 2 - 1); ++v) {
            const uint8_t* column = &solid_[columnAt(u, v)];
            for (size_t y = 0; y < filled.size(); ++y) filled[y] |= column[y];
        }
    }
    const int top = tall_ * inCube;
    // The round at the top closes the last free range, which is open to the sky.
    for (int height = 0, low = 0; height <= top; ++height) {
        const bool isFree = height < top && !(filled[size_t(height / inCube)] >> height % inCube & 1);
        if (isFree) continue;
        // The highest soles at which a crouching body still fits. With ground at 8 and something
        // solid at 18 this is 8, just enough; solid at 17 gives 7 and so no space.
        const int high = height == top ? sky : height - crouching;
        if (high >= low) addSpace({x, z, low, high});
        low = height + 1;
    }
}

void Spaces::addSpace(Space space) {
    const int top = std::min(space.high, tall_ * inCube);
    // Only the lowest unbroken range that holds is kept; the search ends at the first gap above
    // it. The leap is that of its topmost height, where the avatar leaves.
    for (int height = space.low; height <= top; ++height) {
        const float leap = leapAt(space.x, space.z, height);
        if (leap == none && space.holds()) break;
        if (leap == none) continue;
        if (!space.holds()) space.holdLow = height;
        space.holdHigh = height;
        space.leap = leap;
    }
    spaces_.push_back(space);
}

// An avatar's matter is that of the point half a metre over its soles. A lift carries it while its soles are in the shaft.
float Spaces::leapAt(int x, int z, int height) const {
    // Matter comes before lifts, so a shaft filled with water gives the leap of water.
    const Cell cell(x / 2, (height + inCube / 2) / inCube, z / 2);
    if (const float leap = leapFrom(matter_.get(cell)); leap != none) return leap;
    const bool isCarried = std::ranges::any_of(shafts_, [&](const Shaft& shaft) {
        return cell.x >= shaft.from.x && cell.x <= shaft.to.x && cell.z >= shaft.from.z && cell.z <= shaft.to.z &&
               height >= shaft.from.y * inCube && height < (shaft.to.y + 1) * inCube;
    });
    return isCarried ? asOneJumps : none;
}

Spaces::Range Spaces::over(int x, int z) const {
    const size_t place = size_t(x * deep_ + z);
    return {firsts_[place], firsts_[place + 1]};
}

int Spaces::at(Vector3 soles) const {
    // Undoes placeOf(): places lie at −0.125, 0.375, 0.875 and so on.
    const int x = roundedToInt((soles.x + 0.125f) * 2), z = roundedToInt((soles.z + 0.125f) * 2);
    const int height = roundedToInt((soles.y + 0.5f) * inCube);
    if (!isInside(x, z)) return -1;
    for (int space = over(x, z).first; space < over(x, z).last; ++space) {
        if (!(*this)[space].hasGround() && !(*this)[space].holds()) continue;
        // The soles may be up to a quarter of a cube below the ground, and a standing body must
        // fit, which takes 5 heights more than a crouching one. Soles in the air find the space
        // they are in.
        if ((*this)[space].low <= height + inCube / 4 && (*this)[space].high >= height + standing - crouching) return space;
    }
    return -1;
}

Vector3 Spaces::placeOf(int space) const {
    const Space& found = (*this)[space];
    // The middle of the three columns is 2x + 1, which gives (2x + 1.5) / 4 − 0.5 = x / 2 − 0.125.
    // A low of 8 is the top of the lowest cube, at 0.5.
    return {float(found.x) / 2 - 0.125f, float(found.low) / inCube - 0.5f, float(found.z) / 2 - 0.125f};
}

}
