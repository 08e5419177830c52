#pragma once

#include "engine/base/Method.h"

namespace tess {

class NetworkPlayer;
class NetworkView;

// Comes behind the arguments of a remote call, and with every record of a stream.
struct CallInfo {
    Ref<NetworkPlayer> sender;    // none when he has left
    int time = 0;                 // of the sending, in milliseconds of the shared clock
    Ref<NetworkView> view;        // through which it came
    bool isForAll = true;         // false if only this client got the call
};

}
