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
    // False if only this client got the call. A changed program could tell each member something else, so calls that change
    // the score or the life of an avatar count only if all members get them.
    bool isForAll = true;
};

}
