#pragma once

#include "engine/net/CallInfo.h"

namespace tess {

// What stands behind the arguments when a client calls a receiver of its own, without the service.
class PMI {
public:
    static CallInfo Def();
};

}
