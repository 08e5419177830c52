#include "game/hud/HUDCrosshair.h"

#include <cmath>

namespace tess {

namespace {

constexpr float least = 8;    // smallest distance of the arms from the middle, in units
constexpr float markTime = 0.3f;

}

void HUDCrosshair::describe(Describe<HUDCrosshair>& cross) {
    cross.field("l", &HUDCrosshair::l)
        .field("r", &HUDCrosshair::r)
        .field("t", &HUDCrosshair::t)
        .field("b", &HUDCrosshair::b)
        .field("red", &HUDCrosshair::red)
        .field("spread", &HUDCrosshair::spread)
        .field("shownSpread", &HUDCrosshair::_spread);
}

void HUDCrosshair::reset(float wanted) {
    spread = _spread = wanted;
    place();
}

void HUDCrosshair::DamageShow() {
    if (!red) return;
    red->setActive(true);
    _redTime = gameTime() + markTime;
}

void HUDCrosshair::start() {
    if (l) reset(l->transform().localPosition().x);
}

void HUDCrosshair::update() {
    _spread = lerp(_spread, spread, 8 * frameTime());
    place();
    if (red && _redTime < gameTime()) red->setActive(false);
}

void HUDCrosshair::place() {
    if (!(_spread >= least) || std::isinf(_spread)) _spread = least;
    const float away = std::round(_spread);
    auto put = [](const Ref<tess::Sprite>& arm, Vector3 position) {
        if (arm) arm->transform().setLocalPosition(position);
    };
    put(l, {-away, 0, 0});
    put(r, {away, 0, 0});
    put(t, {0, away, 0});
    put(b, {0, -away, 0});
}

}
