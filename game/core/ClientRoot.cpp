#include "game/core/ClientRoot.h"

#include "engine/base/Log.h"
#include "game/core/Localize.h"

namespace tess {

void ClientRoot::describe(Describe<ClientRoot>& root) {
    root.field("monsterKinds", &ClientRoot::monsterKinds)
        .field("transportKinds", &ClientRoot::transportKinds)
        .field("tempMap", &ClientRoot::tempMap)
        .field("ForChild", &ClientRoot::ForChild)
        .field("pointsToMoney", &ClientRoot::pointsToMoney)
        .field("pointsFroMission", &ClientRoot::pointsFroMission)
        .field("indexStartRoom", &ClientRoot::indexStartRoom)
        .field("pointGlory", &ClientRoot::pointGlory)
        .field("lefthanded", &ClientRoot::lefthanded)
        .field("autofire", &ClientRoot::autofire)
        .field("hideChat", &ClientRoot::hideChat)
        .property("isMenu", &ClientRoot::isMenu, &ClientRoot::setIsMenu);
}

int ClientRoot::GetLevel(int exp) const { return experience.GetLevel(exp, static_cast<int>(Localize::RankName.size())); }

bool ClientRoot::fullScreen() const { return screen().isFullScreen(); }

void ClientRoot::setFullScreen(bool on) {
    logInfo(std::string("Change fullscreen ") + (on ? "True" : "False"));
    screen().setFullScreen(on);
    if (on && screenResolution.width > 0) screen().setSize(screenResolution);
}

}
