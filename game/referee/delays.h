#pragma once

// How late the news of another member can be, and how far his copy stands from him. All checks of another member's word use these
// numbers, so the same bad line is forgiven everywhere. Times are in seconds, lengths in metres.
namespace tess::delays {

// Records of an avatar leave four times a second. An ordinary line brings them no farther apart than this.
inline constexpr double usualPause = 0.6;

// A slow line takes that long, there and back. So hits name victims where they were that long ago.
inline constexpr double roundTrip = 2;

// A line without a message for six seconds is lost (wire::silenceLimit). A living one can't stall for much longer.
inline constexpr double longestSilence = 7;

// A request and its answer can meet a stall each.
inline constexpr double longestStall = 15;

// Copies run on between two records, so they stand that far from their avatars without any stall.
inline constexpr float copyError = 6;

// Metres a second: an ordinary sprint, and the fastest one, with a card. Nothing carries an avatar up faster, not even an air shaft.
inline constexpr float sprint = 9, fastestSprint = 13;

}
