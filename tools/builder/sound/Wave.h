#pragma once

#include <cstddef>
#include <vector>

namespace tess::builder {

inline constexpr int sampleRate = 44100;
inline size_t samplesIn(float seconds) { return static_cast<size_t>(seconds * sampleRate); }

// A sound: a list of samples for each ear, or a single one for both.
struct Wave {
    std::vector<float> left, right;
};

// Adds the air of a room, from 0 (a cupboard) to 1 (a hall), as loud as `amount` says. The sound gets longer by its tail.
void addRoom(Wave& wave, float size, float amount);

// Brings the loudest place to `peak`; what is pressed harder loses its peaks and gains body.
void level(Wave& wave, float peak, float press);
void cutSilence(Wave& wave);    // from the end, with a short fade

}
