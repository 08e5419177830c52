#include "game/menus/arrivals.h"

#include "game/core/Tess.h"
#include "game/server/GameParamsScript.h"

#include <deque>

namespace tess::arrivals {

namespace {

struct Arrival {
    int account;    // another player may have signed in before the dialog opens
    std::function<void()> openDialog;
};
std::deque<Arrival> waiting;

}

void show(std::function<void()> openDialog) { waiting.push_back({Tess::GPS->playerId, std::move(openDialog)}); }

void openNext() {
    if (waiting.empty()) return;
    const Arrival next = std::move(waiting.front());
    waiting.pop_front();
    if (next.account == Tess::GPS->playerId) next.openDialog();
}

}
