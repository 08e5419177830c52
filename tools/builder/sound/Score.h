#pragma once

#include "tools/builder/sound/Layer.h"
#include "tools/builder/sound/Wave.h"

#include <string>

namespace tess::builder {

// A sound: its layers, and what happens to all of them together.
//
//     # a heavy door
//     rumble  length 0.5 low 300>80 volume 0.8
//     room 0.3 0.2        how large, how much of it
//     press 2             squeezes loud places together
//     volume 0.8
//     loop 2              for sounds that are played again and again: begins anew after these seconds, without a seam
//
// Layers that last as long as a loop never end. Their pitches and tremolos must come out even at its end.
//
// Both functions throw a Mistake that names the line.
Wave renderSound(const std::string& text);

// Music that begins anew where it ends. Instruments are sounds whose layers follow the note; a part has a line for each of
// them, which is played again until the longest one is through. A line is a row of steps: a note (c4, f#3, or several as
// c4+e4+g4), x for the instrument's own pitch, - to hold it, . for silence; | only helps the eye.
//
//     tempo 96 4          beats a minute, steps a beat
//     volume 0.5          of the loudest place
//     instrument bass
//       triangle note 1 release 0.1
//       volume 0.7
//       place -0.2        from the left (-1) to the right (1)
//     part verse
//       bass  a1 - . a1 | f1 - . .
//     play verse verse
Wave renderScore(const std::string& text);

// Returns the sound in the form that the game reads. Throws when the encoder is missing.
std::vector<unsigned char> encodeOgg(const Wave& wave, float quality);

}
