#pragma once

#include "engine/net/Realtime.h"

namespace tess {

// The first base of tests with networked objects: the client outlives their world.
struct WithRealtime {
    Realtime realtime;
};

}
