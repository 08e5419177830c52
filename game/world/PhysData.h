#pragma once

#include "engine/base/ByteWriter.h"
#include "engine/base/Type.h"
#include "game/world/Cell.h"
#include "game/world/CubePhys.h"

#include <array>
#include <unordered_map>
#include <vector>

namespace tess {

// The kinds of matter in a block of 16 × 16 × 16 cells.
struct PhysArea {
    Cell corner{0};
    std::array<CubePhys, 4096> data{};    // x runs fastest, then z, then y
};

// The water, ice, ladders, lifts and lava of a map. Only blocks with some of them are stored; other cells read as air.
class PhysData : public Resource {
    RECORD(PhysData, Resource)

public:
    PhysData() = default;
    explicit PhysData(ByteView stored);    // throws for damaged data
    Bytes store() const;

    CubePhys get(Cell cell) const;
    void set(Cell cell, CubePhys kind);

    const std::vector<PhysArea>& areas() const { return areas_; }

private:
    static uint64_t keyOf(Cell cell);
    PhysArea& need(Cell cell);
    static int indexOf(Cell cell) { return (cell.y & 15) << 8 | (cell.z & 15) << 4 | (cell.x & 15); }

    std::vector<PhysArea> areas_;
    std::unordered_map<uint64_t, size_t> places_;
};

}
