/*
 * Sends values through writeValues and readValues and expects the same kinds and contents back, or
 * an exception where a value cannot travel. Referenced objects travel as numbers, which OneThing
 * translates in both directions. Refusals are checked at both ends: at the writer for values it
 * must not pack, at the reader for bytes changed after packing.
 */
#include "engine/wire/values.h"

#include <gtest/gtest.h>

#include <cmath>

using namespace tess;

namespace {

struct Thing : Referable {};

// Knows one thing, as the networked object 2005.
struct OneThing : References {
    Thing thing;
    // A target other than the one thing is refused with an exception, whereas find() answers an
    // unknown number with null.
    Reference numberOf(const Ref<Referable>& target) override {
        if (target == thing) return {Reference::To::view, 2005};
        throw WrongKind("only known here");
    }
    Ref<Referable> find(Reference reference) override { return reference.number == 2005 ? &thing : nullptr; }
};

// depth counts the vectors around the innermost 1. Eight are expected to pass and nine to be
// refused, which marks the limit.
Value nested(int depth) {
    Value value = 1;
    for (int i = 0; i < depth; ++i) value = std::vector<Value>{value};
    return value;
}

}

TEST(ValuesOnTheWire, EveryKindComesBackWithItsWidth) {
    OneThing things;
    const std::vector<Value> values = {{},
                                       true,
                                       false,
                                       uint8_t(200),
                                       int16_t(-5),
                                       int32_t(-5),
                                       int64_t(1) << 40,
                                       1.5f,
                                       0.1,
                                       "Привет",
                                       Bytes{1, 2, 3},
                                       Vector3(1, 2, 3),
                                       rotationAbout(up, 30),
                                       Ref<Referable>(things.thing),
                                       Ref<Referable>(),
                                       std::vector<int32_t>{1, -2},
                                       std::vector<std::string>{"a", ""},
                                       std::vector<Value>{int16_t(1), 1},
                                       Table{{"@team", 1}, {"bot", Table{{"@name", "Ann"}}}},
                                       std::map<int32_t, int32_t>{{-1, 2}, {3, 4}},
                                       nested(8)};
    Bytes packed = writeValues(values, &things);
    std::vector<Value> back = readValues(packed, &things);
    ASSERT_EQ(back.size(), values.size());
    for (size_t i = 0; i < values.size(); ++i) {
        // The kind is compared as well, because the width must survive: -5 is in the list both as
        // int16_t and as int32_t.
        EXPECT_EQ(back[i].kind(), values[i].kind());
        EXPECT_EQ(back[i], values[i]) << back[i].toText();
    }
    // Cuts the packed bytes at each length from 1 to one short of the whole.
    for (size_t length = 1; length < packed.size(); ++length) {
        ByteView part(packed.data(), length);
        try {
            readValues(part);    // any end is an error or the end of a value, never more than is there
        } catch (const std::exception&) {
        }
    }
}

TEST(ValuesOnTheWire, WhatNobodyElseCouldReadIsRefusedAtTheSender) {
    OneThing things;
    // Not the thing that OneThing holds, so numberOf() throws for it.
    Thing local;
    // Packed one at a time, so that each value has to cause its own refusal. 1e30 is finite but
    // refused like NaN, and a quaternion of zeros describes no rotation.
    for (const Value& value : {Value(make<Resource>()), Value(Ref<Referable>(local)), Value(Vector3(NAN, 0, 0)),
                               Value(Vector3(0, 1e30f, 0)), Value(Quaternion(0, 0, 0, 0)), nested(9)})
        EXPECT_THROW(writeValues({&value, 1}, &things), WrongKind) << value.kindName();
}

TEST(ValuesOnTheWire, ARotationWithoutADirectionIsRefusedAtTheReceiver) {
    const Value none = noRotation;
    Bytes packed = writeValues({&none, 1});
    EXPECT_EQ(readValues(packed).size(), 1u);
    // The first byte, which tells the kind, is kept. Zeros in the rest make a quaternion that the
    // writer would have refused, so it can only be produced by changing the bytes.
    std::fill(packed.begin() + 1, packed.end(), uint8_t(0));
    EXPECT_THROW(readValues(packed), std::invalid_argument);
}
