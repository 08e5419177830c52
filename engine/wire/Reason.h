#pragma once

#include <cstdint>

namespace tess::wire {

// The relay's reasons for refusing an entry or ending a connection.
enum class Reason : uint8_t {
    brokenRule,
    otherVersion,
    invalidLogin,
    tooManyConnections,
    // The player doesn't get into the room:
    noSuchRoom,
    roomExists,
    tooManyRooms,
    tooManyEntries,    // of this account, in a short time
    roomClosed,
    roomFull,
    wrongPassword,
    tooManyPasswords,
    isThereAlready,    // on another connection
    placeIsGone,
    // The player loses his place:
    playsElsewhere,
    newConnection,    // of the same player, which has taken the place
    kicked,           // by a moderator, out of this room
    banned
};

constexpr const char* textOf(Reason reason) {
    switch (reason) {
    case Reason::brokenRule: return "a rule was broken";
    case Reason::otherVersion: return "another version of the game is needed";
    case Reason::invalidLogin: return "the login is not valid";
    case Reason::tooManyConnections: return "the account has too many connections";
    case Reason::noSuchRoom: return "there is no such room";
    case Reason::roomExists: return "a room of that name exists";
    case Reason::tooManyRooms: return "there are too many rooms";
    case Reason::tooManyEntries: return "too many rooms in a short time";
    case Reason::roomClosed: return "the room is closed";
    case Reason::roomFull: return "the room is full";
    case Reason::wrongPassword: return "the password is wrong";
    case Reason::tooManyPasswords: return "too many wrong passwords";
    case Reason::isThereAlready: return "the player is in the room already";
    case Reason::placeIsGone: return "the place is no longer kept";
    case Reason::playsElsewhere: return "the account has entered another room";
    case Reason::newConnection: return "a new connection took the place";
    case Reason::kicked: return "a moderator has sent the player away";
    case Reason::banned: return "the account is banned";
    }
    return "unknown";
}

}
