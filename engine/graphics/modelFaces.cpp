/*
 * Turns the boxes of one bone into coloured, shaded quads that are appended to the shared mesh
 * arrays. The public `add` works out the poses of all its boxes first, because each side is then
 * compared with every box of the same call, both to drop it when it is covered and to darken it
 * near others. A remaining side is read as rows of letters, equal letters are joined to
 * rectangles, and each rectangle gives four vertices and two triangles. A vertex carries its light
 * in the colour and the number of its paint as tile.
 */
#include "engine/graphics/modelFaces.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <sstream>
#include <stdexcept>

namespace tess {

namespace {

// Tells whether the way from a point meets the box; both are told from the middle of the box.
bool isHit(Vector3 half, Vector3 start, Vector3 way) {
    // Both are shares of the way, 0 at its start and 1 at its end. On an axis with half 1, start
    // -2 and way 4, the box lies between 0.25 and 0.75.
    float enter = 0, leave = 1;
    for (int axis = 0; axis < 3; ++axis) {
        // A way along a face would divide by zero. The tiny speed gives huge shares instead: of
        // opposite signs between the two planes, which limits nothing, and of equal signs outside,
        // which rules out a hit.
        float speed = std::abs(way[axis]) < 1e-6f ? 1e-6f : way[axis];
        float a = (-half[axis] - start[axis]) / speed, b = (half[axis] - start[axis]) / speed;
        enter = std::max(enter, std::min(a, b));
        leave = std::min(leave, std::max(a, b));
    }
    // Touching doesn't count, so a way that leaves from a face outwards misses its own box.
    return enter < leave;
}

std::vector<std::string> rowsOf(const std::string& pixels) {
    std::istringstream words(pixels);
    std::vector<std::string> rows;
    for (std::string row; words >> row;) rows.push_back(row);
    return rows;
}

// Reduces pixels to a few large cells: two columns and four rows on a side of half a metre. Each cell gets the colour that most
// of its pixels have.
std::vector<std::string> coarse(const std::vector<std::string>& rows, float metresWide, float metresHigh) {
    constexpr float widest = 0.25f, highest = 0.14f;
    // A side one metre high gets int(1 / 0.14) = 7 lines, but never more than it has rows. There
    // must be at least one row.
    const size_t lines = std::min(rows.size(), std::max<size_t>(4, size_t(metresHigh / highest))),
                 columns = std::min(rows[0].size(), std::max<size_t>(2, size_t(metresWide / widest)));
    std::vector<std::string> cells(lines, std::string(columns, '.'));
    for (size_t y = 0; y < lines; ++y) {
        for (size_t x = 0; x < columns; ++x) {
            std::array<int, 256> counts{};
            uint8_t most = '.';
            // Rounding down at both ends leaves no gap and no overlap: ten rows in four cells are
            // split at 2, 5 and 7.
            for (size_t row = y * rows.size() / lines; row < (y + 1) * rows.size() / lines; ++row) {
                const size_t end = std::min(rows[row].size(), (x + 1) * rows[0].size() / columns);
                for (size_t column = x * rows[0].size() / columns; column < end; ++column) {
                    const uint8_t letter = rows[row][column];
                    // In a tie the letter that reached the count first stays. A cell without
                    // pixels stays '.'.
                    if (++counts[letter] > counts[most]) most = letter;
                }
            }
            cells[y][x] = char(most);
        }
    }
    return cells;
}

}

// `at` is the middle of the underside, not of the box: `out` adds half the height before turning,
// and `in` takes it off again.
ModelFaces::Pose::Pose(const ModelBox& box)
    : turn(glm::mat3_cast(rotationFromAngles(box.turn))), at(box.at), half(box.size * 0.5f) {}

// The directions to the right and up on a side, as seen from outside.
struct ModelFaces::Side {
    std::string ModelBox::* pixels;
    Vector3 right, up, out;
};

// On all six sides, up cross right gives out. The corner order in `add` relies on this to wind
// each side the same way as seen from outside.
const ModelFaces::Side ModelFaces::sides[6] = {
    {&ModelBox::front, {-1, 0, 0}, {0, 1, 0}, {0, 0, 1}}, {&ModelBox::back, {1, 0, 0}, {0, 1, 0}, {0, 0, -1}},
    {&ModelBox::right, {0, 0, 1}, {0, 1, 0}, {1, 0, 0}},  {&ModelBox::left, {0, 0, -1}, {0, 1, 0}, {-1, 0, 0}},
    {&ModelBox::top, {1, 0, 0}, {0, 0, 1}, {0, 1, 0}},    {&ModelBox::bottom, {-1, 0, 0}, {0, 0, 1}, {0, -1, 0}}};

Bounds boundsOf(const ModelBox& box) {
    const ModelFaces::Pose pose(box);
    Bounds bounds{pose.out(zero), Vector3(0)};
    for (int corner = 0; corner < 8; ++corner) {
        // The three bits of the number choose the signs: corner 5 is (1, -1, 1).
        Vector3 sign(corner & 1 ? 1 : -1, corner & 2 ? 1 : -1, corner & 4 ? 1 : -1);
        bounds = bounds.with(pose.out(pose.half * sign));
    }
    return bounds;
}

void ModelFaces::add(const List<ModelBox>& boxes, uint8_t bone, bool standsOnGround) {
    poses_ = std::vector<Pose>(boxes.begin(), boxes.end());
    bone_ = bone;
    standsOnGround_ = standsOnGround;
    for (size_t i = 0; i < boxes.size(); ++i) {
        // The pose must be the element of `poses_` itself, since `isHidden` recognises the side's
        // own box by its address.
        for (const Side& side : sides) add(boxes[i], poses_[i], side);
    }
}

uint8_t ModelFaces::tileOf(const std::string& paint) const {
    if (paint.empty()) return 0;
    for (size_t i = 0; i < paints_.size(); ++i) {
        if (paints_[i].name == paint) return uint8_t(i);
    }
    throw std::invalid_argument("the model has no paint \"" + paint + "\"");
}

// A dot stands for the paint of the whole box. When several paints begin with the same letter, the
// first one wins.
uint8_t ModelFaces::tileOf(char letter, uint8_t own) const {
    if (letter == '.') return own;
    for (size_t i = 0; i < paints_.size(); ++i) {
        if (paints_[i].name.starts_with(letter)) return uint8_t(i);
    }
    throw std::invalid_argument(std::string("the model has no paint that begins with ") + letter);
}

void ModelFaces::add(const ModelBox& box, const Pose& pose, const Side& side) {
    Vector3 middle = pose.half * side.out, width = pose.half * side.right, height = pose.half * side.up;
    float metresWide = glm::length(width) * 2, metresHigh = glm::length(height) * 2;
    const Vector3 normal = pose.turn * side.out;
    // Maps 0 to 1 from the lower left to the upper right corner of the side into the model; (0.5,
    // 0.5) is its middle.
    auto place = [&](float x, float y) { return pose.out(middle + width * (x * 2 - 1) + height * (y * 2 - 1)); };
    if (isHidden({place(0, 0), place(0, 1), place(1, 1), place(1, 0)}, pose)) return;

    const Ways ways = waysFrom(normal);

    // Equal pixels are joined to rectangles, beginning with the longest rows.
    std::vector<std::string> rows = rowsOf(box.*side.pixels);
    // A side without pixels becomes a single cell in the box's own paint.
    if (rows.empty()) rows = {"."};
    if (detail_ == Detail::coarse) rows = coarse(rows, metresWide, metresHigh);
    int columns = int(rows[0].size()), lines = int(rows.size());
    // The first row sets the width. Shorter rows are filled with the own paint, so the loops below
    // can index every row alike.
    for (std::string& row : rows) row.resize(columns, '.');
    const uint8_t own = tileOf(box.paint);
    const float hair = columns * lines > 1 ? 0.00015f : 0;
    for (int y = 0; y < lines; ++y) {
        for (int x = 0; x < columns; ++x) {
            const char letter = rows[y][x];
            // Zero marks a cell that an earlier rectangle has taken.
            if (letter == 0) continue;
            // The rectangle grows to the right first and then down by whole lines: the rows "aab"
            // and "aab" give a 2 by 2 rectangle of a and a 1 by 2 one of b.
            int right = x + 1, below = y + 1;
            while (right < columns && rows[y][right] == letter) ++right;
            auto isSame = [&](int line) {
                return std::all_of(&rows[line][x], &rows[line][0] + right, [&](char c) { return c == letter; });
            };
            while (below < lines && isSame(below)) ++below;
            for (int line = y; line < below; ++line) std::fill(&rows[line][x], &rows[line][0] + right, 0);

            const uint8_t tile = tileOf(letter, own);
            // Goes into the alpha: 255 without glow, 0 at full glow. The check of the size covers
            // a model without paints, whose tile 0 has no entry.
            const uint8_t needsLight = tile < paints_.size() ? uint8_t(255 * (1 - clamp01(paints_[tile].glow))) : 255;
            const uint32_t first = uint32_t(arrays_.positions.size());
            // Lower left, upper left, upper right, lower right. Lines count downwards while `up`
            // counts upwards.
            for (Vector2 corner : {Vector2(x, below), Vector2(x, y), Vector2(right, y), Vector2(right, below)}) {
                float across = corner.x / columns, up = 1 - corner.y / lines;
                // Neighbours overlap by a hair's breadth, because rounding would leave pinholes between them.
                float wider = (corner.x > x ? hair : -hair) / metresWide,
                      higher = (corner.y > y ? -hair : hair) / metresHigh;
                Vector3 point = place(across + wider, up + higher);
                // Light is looked for 8 % towards the middle of the side and 4 mm in front of it,
                // so the ways start neither on an edge nor in the face.
                uint8_t light = lightAt(point + (place(0.5f, 0.5f) - point) * 0.08f + normal * 0.004f, ways);
                arrays_.positions.push_back(point);
                arrays_.normals.push_back(normal);
                // Texture places count in metres from the side's lower left corner, without the
                // overlap.
                arrays_.uvs.push_back({across * metresWide, up * metresHigh});
                arrays_.colors.push_back({light, light, light, needsLight});
                arrays_.tiles.push_back(tile);
                arrays_.bones.push_back(bone_);
            }
            for (uint32_t corner : {0, 1, 2, 2, 3, 0}) arrays_.triangles.push_back(first + corner);
        }
    }
}

// Boxes are convex, so a side lies within one when its four corners do. The margin also accepts
// faces that just touch. A side that only several boxes together cover is kept.
bool ModelFaces::isHidden(const Vector3 (&corners)[4], const Pose& box) const {
    constexpr float margin = 1e-4f;
    return std::ranges::any_of(poses_, [&](const Pose& other) {
        return &other != &box && std::ranges::all_of(corners, [&](Vector3 corner) {
            const Vector3 distance = glm::abs(other.in(corner)) - other.half;
            return distance.x <= margin && distance.y <= margin && distance.z <= margin;
        });
    });
}

ModelFaces::Ways ModelFaces::waysFrom(Vector3 normal) {
    static const Ways upwards = [] {
        Ways ways;
        for (int i = 0; i < 2 * turns; ++i) {
            const float height = heights[i / turns], flat = std::sqrt(1 - height * height);
            // Adding the height shifts the rings by 0.35 and 0.75 of a step, so their ways don't
            // stand above each other.
            const float angle = (float(i % turns) + height) * 2 * glm::pi<float>() / turns;
            ways[i] = Vector3(std::cos(angle) * flat, height, std::sin(angle) * flat);
        }
        return ways;
    }();
    const Quaternion outwards = rotationBetween(up, normal);
    Ways ways;
    for (size_t i = 0; i < ways.size(); ++i) ways[i] = outwards * upwards[i] * reach;
    return ways;
}

// The share of the sky above a point that neither other boxes nor the ground cover.
uint8_t ModelFaces::lightAt(Vector3 point, const Ways& ways) const {
    std::array<bool, 2 * turns> hit;
    // The ground lies at y 0 of the model.
    for (size_t i = 0; i < ways.size(); ++i) hit[i] = standsOnGround_ && point.y + ways[i].y < 0;
    for (const Pose& box : poses_) {
        const Vector3 start = box.in(point), distance = glm::max(glm::abs(start) - box.half, zero);
        // Each way is as long as `reach`, so it can't meet a box whose nearest point is farther
        // away.
        if (glm::dot(distance, distance) > reach * reach) continue;
        // A vector times the matrix is turned back, as in `Pose::in`, so that way and start are
        // both in the box's own directions.
        for (size_t i = 0; i < ways.size(); ++i) hit[i] = hit[i] || isHit(box.half, start, ways[i] * box.turn);
    }
    float blocked = 0, all = 0;
    for (size_t i = 0; i < ways.size(); ++i) {
        // A way counts by its height, which is the cosine of its angle to the normal.
        all += heights[i / turns];
        if (hit[i]) blocked += heights[i / turns];
    }
    // Even a fully blocked point keeps half its light, 127. Four low ways blocked make 1.4 of 8.8,
    // which gives 234.
    return uint8_t(255 * (1 - 0.5f * blocked / all));
}

}
