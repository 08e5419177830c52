#include "engine/ui/StandIn.h"

namespace tess {

Object& nowhere() {
    static Object& nowhere = *new Object("nowhere");
    return nowhere;
}

}
