#pragma once

#include "engine/net/HttpClient.h"
#include "engine/net/Realtime.h"

namespace tess::samples {

// A new account at the server of the rooms, which lets in only whom it knows.
Transfer askForAccount();
// What this client shows when it enters; nothing when there is no account.
decltype(Realtime::credentials) credentialsIn(const Transfer& reply);

}
