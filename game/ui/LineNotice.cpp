#include "game/ui/LineNotice.h"

#include "engine/net/Patience.h"
#include "engine/net/Realtime.h"
#include "engine/scene/World.h"
#include "game/core/ClientRoot.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/ui/ModalChild.h"

namespace tess {

void LineNotice::describe(Describe<LineNotice>& notice) {
    notice.field("ground", &LineNotice::ground)
        .field("place", &LineNotice::place)
        .field("placeOverDialogs", &LineNotice::placeOverDialogs)
        .field("placeOverResults", &LineNotice::placeOverResults)
        .field("label", &LineNotice::label);
}

namespace {

// Outside of the menu, a connection is only made to get back into a room.
bool isRejoining() {
    const std::string scene = world().activeScene();
    return realtime().state() == Realtime::State::connecting && scene != "MainMenu" && scene != "Entry";
}

}

std::string LineNotice::news() {
    if (Tess::OH && Tess::OH->hasFailed()) return "";
    if (isRejoining()) return Localize::T("ui_disconnect");
    if (serverSilence <= patience && !callsInVain) return "";
    return Localize::T(serverIsUntrusted ? "This device doesn't trust the certificate of the game server"
                                         : "The server doesn't answer. The game goes on trying");
}

// The loading screen shows the news itself, and a battle begins with a dialog about them.
void LineNotice::update() {
    const bool isLoading = Tess::OH && Tess::OH->isLoading();
    const bool isTold = isRejoining() && ModalPanel::currentDialog();
    const std::string text = isLoading || isTold ? "" : news();
    ground->setActive(!text.empty());
    if (text.empty()) return;
    label->setText(text);
    const Ref<Object> now = freePlace();
    if (ground->parent() != now) ground->setParent(now.get());
}

// The texts of a dialog, such as a price, stay readable, and so do the sides in the lobby of a friends' room and the results
// of a round.
Ref<Object> LineNotice::freePlace() const {
    if (ModalPanel::currentDialog() || world().activeScene() == "Lobby") return placeOverDialogs;
    return world().tagged("Results").empty() ? place : placeOverResults;
}

}
