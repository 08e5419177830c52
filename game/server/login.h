#pragma once

#include "engine/base/Bytes.h"
#include "services/gameserver/requests.h"

namespace tess {

class Json;

// Whoever has something in the login reply reads it himself:
//
//     const LoginPart clans("clan", [](const Json& clan) { … });
//
// Parts come in the order of the table in login.cpp. What a reader throws ends the decoding.
class LoginPart {
public:
    using Read = void (*)(const Json& value);
    LoginPart(const char* key, Read read);
};

// Fills the profile, the inventory and whatever else has a part in the reply. False when the reply isn't the server's or
// is broken; then the log says why.
bool applyLoginReply(ByteView reply);

ServerRequest loginRequest();    // of the platform's player
// Another game of the same player may have changed what this one shows: asks for the profile and draws all menus again.
void refreshProfile();

}
