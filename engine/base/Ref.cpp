#include "engine/base/Ref.h"

#include "engine/base/demangle.h"

#include <string>
#include <vector>

namespace tess {

namespace {

// Slot 0 belongs to handles that never had a target. Its generation is never 0, so they read as none.
RefSlots::Slot firstBlock[1u << RefSlots::blockBits] = {{nullptr, 1}};
uint32_t slotsMade = 1;

std::vector<uint32_t>& freeSlots() {
    static std::vector<uint32_t>& slots = *new std::vector<uint32_t>;
    return slots;
}

}

constinit RefSlots::Slot* RefSlots::blocks[maxBlocks] = {firstBlock};

Referable::Referable() {
    if (freeSlots().empty()) {
        slot_ = slotsMade++;
        uint32_t block = slot_ >> RefSlots::blockBits;
        if (block >= RefSlots::maxBlocks) throw std::length_error("too many living objects and components");
        if (!RefSlots::blocks[block]) RefSlots::blocks[block] = new RefSlots::Slot[1u << RefSlots::blockBits]();
    } else {
        slot_ = freeSlots().back();
        freeSlots().pop_back();
    }
    RefSlots::Slot& slot = RefSlots::blocks[slot_ >> RefSlots::blockBits][slot_ & ((1u << RefSlots::blockBits) - 1)];
    slot.target = this;
    generation_ = ++slot.generation;
}

Referable::~Referable() {
    endHandles();
    freeSlots().push_back(slot_);
}

void Referable::endHandles() {
    RefSlots::blocks[slot_ >> RefSlots::blockBits][slot_ & ((1u << RefSlots::blockBits) - 1)].target = nullptr;
}

void throwNoTarget(const char* type) { throw std::logic_error("used an empty handle to " + demangle(type)); }

}
