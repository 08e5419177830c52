/*
 * Packs structs into a ByteWriter and unpacks them from a ByteReader through the one `fields`
 * function of each struct, so both directions follow the same order. Packer and Unpacker are
 * passed to it as `each`, and their overloads choose the encoding by type and recurse into vectors
 * and nested structs. Neither names nor types are written, so both ends must have the same fields
 * in the same order.
 */
#pragma once

#include "engine/base/ByteReader.h"
#include "engine/base/maths.h"

#include <cmath>
#include <stdexcept>
#include <string>
#include <vector>

namespace tess {

// Numbers from other players must be small enough to calculate with: lengths and products stay finite.
inline bool isUsable(const Vector3& value) {
    // NaN is refused as well, because every comparison with it is false.
    constexpr float farthest = 1e9f;
    return std::abs(value.x) < farthest && std::abs(value.y) < farthest && std::abs(value.z) < farthest;
}
inline bool isUsable(const Quaternion& value) {
    // This is the square of the length, so lengths from about 0.71 to 1.41 pass and a quaternion
    // of zeros doesn't.
    float length = glm::dot(value, value);    // 1, but for what many turns have rounded
    return length > 0.5f && length < 2;
}

// Turns plain structs into bytes and back. A struct names its fields once, in their order:
//
//     struct Pong {
//         double sentAt, time;
//         static void fields(auto& self, auto&& each) { each(self.sentAt, self.time); }
//     };

class Packer {
public:
    explicit Packer(ByteWriter& to) : to_(to) {}

    // The fold over the comma runs from left to right, which makes the order of the arguments the
    // order of the bytes.
    void operator()(const auto&... fields) { (put(fields), ...); }

private:
    void put(bool value) { to_.write<uint8_t>(value); }
    void put(PlainNumber auto value) { to_.write(value); }
    void put(const std::string& text) { to_.writeText(text); }
    void put(const Vector3& value) { coordinates(value); }
    void put(const Quaternion& value) { coordinates(value); }
    void coordinates(const auto& value) {
        // Comes before the first coordinate is written, but the fields before this one are in the
        // writer already.
        if (!isUsable(value)) throw std::invalid_argument("an impossible place can't be sent");
        for (int i = 0; i < value.length(); ++i) put(value[i]);
    }
    template<class T>
    void put(const std::vector<T>& items) {
        // The count has 16 bits: 65536 items would be written as 0, and the reader would take the
        // items for the next fields.
        if (items.size() > 65535) throw std::length_error("a message has too many parts");
        to_.write(static_cast<uint16_t>(items.size()));
        if constexpr (std::is_same_v<T, uint8_t>) {
            to_.write(ByteView(items));
        } else {
            for (const T& item : items) put(item);
        }
    }
    template<class T>
        requires requires(const T& value, Packer& packer) { T::fields(value, packer); }
    // A nested struct adds no bytes of its own, only those of its fields.
    void put(const T& value) {
        T::fields(value, *this);
    }

    ByteWriter& to_;
};

// Throws when the bytes end too early.
class Unpacker {
public:
    explicit Unpacker(ByteReader& from) : from_(from) {}

    void operator()(auto&... fields) { (take(fields), ...); }

private:
    void take(bool& value) { value = from_.read<uint8_t>() != 0; }
    void take(PlainNumber auto& value) { value = from_.read<std::decay_t<decltype(value)>>(); }
    void take(std::string& text) { text = from_.readText(); }
    void take(Vector3& value) { coordinates(value); }
    void take(Quaternion& value) { coordinates(value); }
    void coordinates(auto& value) {
        for (int i = 0; i < value.length(); ++i) take(value[i]);
        if (!isUsable(value)) throw std::invalid_argument("an impossible place");
    }
    template<class T>
    void take(std::vector<T>& items) {
        size_t count = from_.read<uint16_t>();
        if constexpr (std::is_same_v<T, uint8_t>) {
            items = from_.readBytes(count);
        } else {
            items.clear();
            // The vector grows with what is really read, so a large count with few bytes behind it
            // ends in an exception and not in a large allocation.
            for (; count > 0; --count) take(items.emplace_back());
        }
    }
    template<class T>
        requires requires(T& value, Unpacker& unpacker) { T::fields(value, unpacker); }
    void take(T& value) {
        T::fields(value, *this);
    }

    ByteReader& from_;
};

}
