#include "game/net/PMI.h"

#include "engine/net/NetworkView.h"
#include "engine/net/Realtime.h"
#include "game/core/Tess.h"
#include "game/player/PlayerScript.h"
#include "game/rules/Battle.h"

namespace tess {

CallInfo PMI::Def() {
    CallInfo info{realtime().player(), realtime().milliseconds(), {}};
    if (Tess::BCS && Tess::BCS->ps) info.view = Tess::BCS->ps->get<NetworkView>();
    return info;
}

}
