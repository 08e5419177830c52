#pragma once

#include "engine/base/Type.h"

#include <string>
#include <vector>

namespace tess {

// How a value gets from the key before to this one.
enum class Easing : uint8_t { smooth, linear, in, out, over, bounce, step };
inline EnumNames enumNames(Easing) {
    return {{"smooth", 0}, {"linear", 1}, {"in", 2}, {"out", 3}, {"over", 4}, {"bounce", 5}, {"step", 6}};
}
float eased(float t, Easing easing);

// Values over time, written as  "0: 0 0 0, 0.2: 90 0 0, 0.5 bounce: 0 0 0".  A key has its time in seconds, an optional
// easing, and one to four numbers; yes and no are 1 and 0.
class Keys {
public:
    struct Key {
        float time = 0;
        int easing = -1;    // an Easing; -1: that of the track
        Vector4 value{0};
    };

    void parse(std::string_view text, Links& links);
    std::string print(Links& links) const;

    // With a `loopLength` the values repeat: after the last key they return to the first one.
    Vector4 at(float time, Easing easing, float loopLength = 0) const;

    const std::vector<Key>& list() const { return keys_; }
    int width() const { return width_; }    // numbers per key
    void spread(Vector4 factors);           // turns keys of one number into keys of four, multiplied by these factors
    float length() const { return keys_.empty() ? 0 : keys_.back().time; }

private:
    std::vector<Key> keys_;
    int width_ = 0;
};

}
