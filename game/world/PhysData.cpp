/*
 * Keeps the matter of a map's cells in areas of 16 cells along each axis, created when set() or
 * stored data needs them. places_ gives an area's index in areas_ by key, and need() keeps the two
 * in step. store() and the constructor share one layout: a count, then each area's corner and its
 * matter.
 */
#include "game/world/PhysData.h"

#include "engine/assets/Bundle.h"
#include "engine/base/ByteReader.h"

#include <algorithm>
#include <stdexcept>

namespace tess {

void PhysData::describe(Describe<PhysData>&) {}

PhysData::PhysData(ByteView stored) {
    ByteReader reader(stored);
    auto count = reader.read<uint32_t>();
    for (uint32_t i = 0; i < count; ++i) {
        Cell corner;
        for (int axis : {0, 1, 2}) corner[axis] = reader.read<int16_t>();
        Bytes kinds = reader.readBytes(PhysArea().data.size());
        // Checked before the cast below, so that no area gets a number outside CubePhys.
        if (std::any_of(kinds.begin(), kinds.end(), [](uint8_t kind) { return kind > uint8_t(CubePhys::lava); }))
            throw std::runtime_error("stored physics of a map are damaged");
        PhysArea& area = need(corner);
        std::transform(kinds.begin(), kinds.end(), area.data.begin(), [](uint8_t kind) { return CubePhys(kind); });
    }
}

Bytes PhysData::store() const {
    ByteWriter writer;
    writer.write(uint32_t(areas_.size()));
    for (const PhysArea& area : areas_) {
        for (int axis : {0, 1, 2}) writer.write(int16_t(area.corner[axis]));
        // CubePhys is one byte wide, so the array can be written as it is.
        writer.write(ByteView(reinterpret_cast<const uint8_t*>(area.data.data()), area.data.size()));
    }
    return writer.take();
}

// Coordinates of cells have at most 21 bits.
uint64_t PhysData::keyOf(Cell cell) {
    // The shift drops the place within the area: 32 to 47 all give 2. The mask makes negative
    // numbers fit: −1 becomes 0x1fffff.
    auto part = [](int value) { return uint64_t(value >> 4) & 0x1fffff; };
    return part(cell.x) << 42 | part(cell.y) << 21 | part(cell.z);
}

// Reading never creates an area; a missing one counts as air.
CubePhys PhysData::get(Cell cell) const {
    auto found = places_.find(keyOf(cell));
    return found == places_.end() ? CubePhys::air : areas_[found->second].data[indexOf(cell)];
}

void PhysData::set(Cell cell, CubePhys kind) { need(cell).data[indexOf(cell)] = kind; }

PhysArea& PhysData::need(Cell cell) {
    // The current size is the index that a new area will get; for a known key, emplace() keeps the
    // old index.
    auto [place, isNew] = places_.emplace(keyOf(cell), areas_.size());
    // Rounds down below zero, too: 35 becomes 32, and −1 becomes −16.
    if (isNew) areas_.push_back({.corner = cell & ~15});
    return areas_[place->second];
}

namespace {

Asset<Resource> readPhys(Bytes bytes, const std::string&) { return make<PhysData>(ByteView(bytes)); }
const AssetReader reader("phys", &PhysData::staticType, readPhys);

}

}
