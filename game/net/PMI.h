#pragma once

#include "engine/net/CallInfo.h"

namespace tess {

// The CallInfo for receivers that a client calls directly, without the service.
class PMI {
public:
    static CallInfo Def();
};

}
