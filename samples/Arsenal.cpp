#include "samples/Arsenal.h"

#include "engine/input/Input.h"
#include "game/core/Tess.h"
#include "game/player/PlayerScript.h"
#include "game/rules/Battle.h"
#include "game/server/GameParamsScript.h"
#include "game/server/InventoryScript.h"

namespace tess::samples {

namespace {

constexpr int arsenal[] = {8, 1, 12, 13, 3, 2, 5, 4, 9, 10, 11, 14, 15, 16, 19, 20, 6, 7, 17, 18, 21, 22};

}

void Arsenal::describe(Describe<Arsenal>& arsenal) { arsenal.method("Take", &Arsenal::Take).method("Use", &Arsenal::Use); }

void Arsenal::sceneLoaded() {
    Tess::GPS->playerName = "you";
    for (int weapon : arsenal) Tess::GPS->inventarWeapons[static_cast<size_t>(weapon)] = 1;
    for (int item = 1; item < 13; ++item) Tess::GPS->inventarItems[static_cast<size_t>(item)] = 99;
    for (size_t slot = 0; slot < 3; ++slot) Tess::IS->fastInventar[slot] = {InventarType::weapons, arsenal[slot * 2]};
}

void Arsenal::update() {
    const int step = input::pressed(Key::N) ? 1 : input::pressed(Key::M) ? -1 : 0;
    if (step == 0) return;
    constexpr int count = static_cast<int>(std::size(arsenal));
    shown_ = (shown_ + step + count) % count;
    Take(arsenal[shown_]);
}

void Arsenal::Take(int weapon) {
    if (Tess::BCS && Tess::BCS->ps) Tess::BCS->ps->ChangeWeapon(weapon, -1);
}

void Arsenal::Use(int item) {
    if (Tess::BCS && Tess::BCS->ps) Tess::BCS->ps->DoUseMagic(item, 0);
}

}
