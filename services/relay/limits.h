#pragma once

#include <cstddef>

namespace tess::relay {

// The most that a client may ask of the relay. Play needs a fraction of it. A client that asks for more is disconnected.
namespace limits {
// These three count for an account, over all of its connections.
inline constexpr size_t connections = 8;                             // the oldest ends when there is another
inline constexpr double entriesPerSecond = 1, entriesAtOnce = 10;    // into rooms; further ones are refused
inline constexpr double wrongPasswordsPerSecond = 1.0 / 20, wrongPasswordsAtOnce = 5;    // for each room

inline constexpr double loginWithin = 10;    // seconds after the connection was opened
inline constexpr double busyFor = 30;       // seconds without a message; a master whose program hangs would hold up his room
inline constexpr double idleMaster = 10;    // seconds without an object, while another member has one
// Bytes that a client sends, most of which others receive. A battle takes 1 KB a second, and a siege up to 4 KB from its master.
// Beyond its own share a client takes from one that all clients behind its address have together. So a flood ends, and honest
// players behind the same address stay. The shares belong to the account, since a new connection costs nothing.
inline constexpr double bytesPerSecond = 8 * 1024, bytesAtOnce = 256 * 1024;
inline constexpr double sharedBytesPerSecond = 64 * 1024, sharedBytesAtOnce = 512 * 1024;
// Bytes about the rooms of an address that each player in the lobby gets. Further changes are told later.
inline constexpr double listBytesPerSecond = 2 * 1024, listBytesAtOnce = 32 * 1024;
inline constexpr double eventsPerSecond = 1500, eventsAtOnce = 5000;
inline constexpr double longAnswer = 500;    // a request with a long answer counts as so many events

inline constexpr size_t name = 255;    // bytes of a name of a room, player, template or method
inline constexpr size_t friends = 1000;
inline constexpr size_t properties = 16 * 1024;    // bytes of a member's own properties, and of those that he gave the room
inline constexpr size_t eachProperty = 32;         // bytes added for each property
inline constexpr size_t lobbyKeys = 8, lobbyProperty = 32;           // bytes of each key, and of each value
inline constexpr size_t keptEvents = 2000, keptBytes = 64 * 1024;    // of one member, sent to late joiners
inline constexpr size_t objects = 200;          // of one member, and of the room; the game allows fewer of each kind
inline constexpr size_t gifts = 10;             // objects that a member has from others; they use up the ids of the givers
inline constexpr int placeKeptFor = 300'000;    // milliseconds
inline constexpr size_t rooms = 2000;

// A link with more unsent bytes than `slowLink` gets only the newest record of each object. Beyond `deadLink` it is closed.
inline constexpr size_t slowLink = 8 * 1024, deadLink = 8 * 1024 * 1024;
}

}
