#include "game/hud/HUDVeils.h"

#include "game/core/Tess.h"
#include "game/player/PlayerScript.h"
#include "game/rules/Battle.h"

namespace tess {

void HUDVeils::describe(Describe<HUDVeils>& veils) { veils.field("layers", &HUDVeils::layers); }

void HUDVeils::update() {
    const bool isPlaying =
        Tess::BCS && Tess::BCS->ps && Tess::BCS->gameProcess == Battle::GameProcess::game;
    const auto veils = isPlaying ? Tess::BCS->ps->veils() : std::vector<PlayerScript::Veil>();
    for (size_t i = 0; i < layers.size(); ++i) {
        layers[i]->object().setActive(i < veils.size());
        if (i >= veils.size()) continue;
        layers[i]->setTexture(veils[i].texture);
        layers[i]->setColor(veils[i].color);
    }
}

}
