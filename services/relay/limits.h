#pragma once

#include <cstddef>

namespace tess::relay {

// What one client may ask of the relay. Play needs a fraction of it; a client that goes past is disconnected.
namespace limits {
// These belong to the account, whatever connection it uses.
inline constexpr size_t connections = 8;                             // the oldest ends when there is another
inline constexpr double entriesPerSecond = 1, entriesAtOnce = 10;    // into rooms; further ones are refused
inline constexpr double wrongPasswordsPerSecond = 1.0 / 20, wrongPasswordsAtOnce = 5;    // for each room

inline constexpr double loginWithin = 10;    // seconds after the connection was opened
inline constexpr double busyFor = 30;        // seconds without a word; a master who hangs would hold up his room for ever
inline constexpr double bytesPerSecond = 128 * 1024, bytesAtOnce = 1024 * 1024;
inline constexpr double eventsPerSecond = 1500, eventsAtOnce = 5000;
inline constexpr double longAnswer = 500;    // events that a request counts as which the relay answers at length

inline constexpr size_t name = 255;    // bytes of a name of a room, player, template or method
inline constexpr size_t friends = 1000;
inline constexpr size_t properties = 16 * 1024;    // bytes of one member: his own, and those of the room that he wrote
inline constexpr size_t eachProperty = 32;         // bytes that it counts as besides its own
inline constexpr size_t lobbyKeys = 8, lobbyProperty = 128;           // bytes of each
inline constexpr size_t keptEvents = 2000, keptBytes = 512 * 1024;    // of one member, for those who join later
inline constexpr int placeKeptFor = 300'000;                          // milliseconds
inline constexpr size_t rooms = 2000;

// A link that takes its messages too slowly gets only the newest records of streams, and is given up in the end.
inline constexpr size_t slowLink = 8 * 1024, deadLink = 8 * 1024 * 1024;
}

}
