#include "game/menus/menuFigures.h"

#include "engine/animation/ClipPlayer.h"
#include "engine/base/Clock.h"
#include "engine/graphics/Camera.h"
#include "engine/input/Input.h"
#include "game/menus/MainMenu.h"

namespace tess {

void turnFigures(const List<Ref<Object>>& stands, size_t front, float yaw) {
    if (front >= stands.size()) return;
    const float part = clamp01(5 * frameTime());
    auto turnTo = [&](Transform& thing, float angle) {
        thing.setLocalRotation(nlerp(thing.localRotation(), rotationFromAngles({0, angle, 0}), part));
    };
    constexpr float betweenStands = 90;
    const float turned = betweenStands * static_cast<float>(front);
    turnTo(stands[0]->parent()->transform(), turned);
    turnTo(stands[front]->transform(), yaw - turned);
}

void MenuCharScript::describe(Describe<MenuCharScript>&) {}

void MenuCharScript::start() {
    static const Name idle = "standEmpty";
    Ref<ClipPlayer> player = get<ClipPlayer>();
    if (!player) return;
    player->setSpeed(idle, 0.15f);
    player->play(idle);
}

void MenuPlayerFolow::describe(Describe<MenuPlayerFolow>& figure) { figure.field("anim", &MenuPlayerFolow::anim); }

void MenuPlayerFolow::start() {
    if (!anim) anim = get<Animator>();
    findTarget();
}

// Somewhere behind the one who looks, so that the head turns only a little.
void MenuPlayerFolow::findTarget() {
    const Ref<MainMenu> menu = Tes2Menu::instance().as<MainMenu>();
    const Ref<Camera> camera = menu ? menu->shownCamera() : nullptr;
    if (!camera) return;
    worldPos = camera->fromScreen({input::pointer().position, 1}) - camera->transform().forward() * 5.f;
    if (worldPos0 == Vector3(0)) worldPos0 = worldPos;
}

void MenuPlayerFolow::update() {
    findTarget();
    const Vector3 way = worldPos - worldPos0;
    const float most = 2 * frameTime(), length = glm::length(way);
    worldPos0 = length > most ? worldPos0 + way * (most / length) : worldPos;
}

void MenuPlayerFolow::posed() {
    if (anim && worldPos0 != Vector3(0)) anim->lookAt(worldPos0, 0.9f);
}

}
