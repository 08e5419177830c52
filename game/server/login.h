#pragma once

#include "engine/base/Bytes.h"
#include "services/gameserver/requests.h"

namespace tess {

class Json;

// A component reads its own part of the login reply:
//
//     const LoginPart clans("clan", [](const Json& clan) { … });
//
// The parts are read in the order of the table in login.cpp. An exception of a reader ends the decoding.
class LoginPart {
public:
    using Read = void (*)(const Json& value);
    LoginPart(const char* key, Read read);
};

// Fills the profile, the inventory and all other registered parts. Returns false when the reply is broken or has a wrong
// signature; the log tells the reason.
bool applyLoginReply(ByteView reply);

ServerRequest loginRequest();    // for the player who is signed in on the platform
// Loads the profile again and redraws all menus. Needed when the same account may have changed it in another client.
void refreshProfile();

// The name by which others know the player. Until he has chosen one, the server has given him a name that only this function tells.
std::string ownName();

}
