#pragma once

#include "engine/net/HttpClient.h"
#include "engine/net/Realtime.h"

namespace tess::samples {

// Signs a new guest in at the game server, since rooms are open to accounts only.
std::string newGuest();    // the name of his account
Transfer signIn(const std::string& guest);
// The credentials of the account in that reply; none when the server has refused, or has no accounts.
decltype(Realtime::credentials) credentialsIn(const Transfer& reply);

}
