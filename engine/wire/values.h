#pragma once

#include "engine/base/ByteReader.h"
#include "engine/base/Value.h"

namespace tess {

// Values on their way to other players: a byte for the kind, then the value, with the widths of numbers kept.

// Handles to networked objects and to players travel as numbers.
struct Reference {
    enum class To : uint8_t { view, player };
    To to = To::view;
    int32_t number = 0;
};
class References {
public:
    virtual ~References() = default;
    virtual Reference numberOf(const Ref<Referable>& target) = 0;    // throws WrongKind for what no other player knows
    virtual Ref<Referable> find(Reference reference) = 0;            // none when it is unknown here
};

inline constexpr int deepestNesting = 8;    // lists and tables in one another

// Throws WrongKind for what can't travel: resources, handles to local things, vectors without a usable length, and what
// nests too deep.
void writeValue(ByteWriter& to, const Value& value, References* references = nullptr);
// Throws when the bytes are no value. Without references it is a mere check, and handles read as none.
Value readValue(ByteReader& from, References* references = nullptr);
Value readWholeValue(ByteView bytes, References* references = nullptr);    // and nothing behind it

// Arguments, one after the other to the end of the bytes.
Bytes writeValues(std::span<const Value> values, References* references = nullptr);
std::vector<Value> readValues(ByteView bytes, References* references = nullptr);

}
