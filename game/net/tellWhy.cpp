#include "game/net/tellWhy.h"

#include "game/core/Localize.h"

namespace tess {

std::string tellWhy(wire::Reason reason) {
    switch (reason) {
    case wire::Reason::otherVersion: return Localize::T("The server has another version of the game");
    case wire::Reason::noSuchRoom:
    case wire::Reason::roomClosed: return Localize::T("This battle is over");
    case wire::Reason::roomFull: return Localize::T("The room is full");
    case wire::Reason::wrongPassword: return Localize::T("Wrong password");
    case wire::Reason::tooManyPasswords: return Localize::T("Too many wrong passwords. Try again in a minute.");
    case wire::Reason::isThereAlready: return Localize::T("Your account is in this room already");
    case wire::Reason::playsElsewhere:
    case wire::Reason::newConnection: return Localize::T("Your account plays on another device now");
    case wire::Reason::kicked: return Localize::BCS_endGame_ban;
    case wire::Reason::banned: return Localize::BCS_ban_from_server;
    case wire::Reason::placeIsGone:
    case wire::Reason::brokenRule: return Localize::BCS_endGame_lostConnection;
    default: return Localize::connect_failed;
    }
}

}
