#include "game/hud/HUDVeils.h"

#include "game/core/Tess.h"
#include "game/player/PlayerEyes.h"
#include "game/player/PlayerScript.h"
#include "game/rules/Battle.h"

namespace tess {

void HUDVeils::describe(Describe<HUDVeils>& veils) { veils.field("layers", &HUDVeils::layers); }

void HUDVeils::update() {
    const bool isPlaying = Tess::BCS && Tess::BCS->ps && Tess::BCS->gameProcess == Battle::GameProcess::game;
    const Ref<PlayerEyes> eyes = isPlaying ? Tess::BCS->ps->eyes : nullptr;
    const auto veils = eyes ? eyes->veils() : std::vector<PlayerEyes::Veil>();
    for (size_t i = 0; i < layers.size(); ++i) {
        layers[i]->object().setActive(i < veils.size());
        if (i >= veils.size()) continue;
        layers[i]->setTexture(veils[i].texture);
        layers[i]->setColor(veils[i].color);
    }
}

}
