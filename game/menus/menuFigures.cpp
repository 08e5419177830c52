#include "game/menus/menuFigures.h"

#include "engine/animation/ClipPlayer.h"
#include "engine/base/Clock.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Screen.h"
#include "engine/input/Input.h"
#include "engine/ui/EventListener.h"
#include "engine/ui/events.h"
#include "game/core/Tess.h"
#include "game/menus/MainMenu.h"
#include "game/server/GameParamsScript.h"

namespace tess {

void FigureStage::describe(Describe<FigureStage>& figure) {
    figure.field("stage", &FigureStage::stage)
        .method("CharRight", &FigureStage::CharRight)
        .method("CharLeft", &FigureStage::CharLeft);
}

void FigureStage::created() {
    constexpr float degreesAPixel = 0.5f;
    EventListener::of(object()).onDrag = [this](Vector2 pixels) { turnBy(-pixels.x * degreesAPixel); };
}

void FigureStage::disabled() {
    const Ref<MainMenu> menu = Tes2Menu::instance().as<MainMenu>();
    if (!Tess::GPS || !menu) return;    // the program is ending
    const Ref<Camera> camera = Camera::main();
    if (camera && street_) camera->transform().setPosition(*street_);
    street_ = {};
    for (const Ref<Object>& stand : menu->roomCharacter)
        if (stand) stand->transform().setLocalAngles({0, firstYaw, 0});
    menu->dressRoom();
}

void FigureStage::show(int look, Vector3 nearer) {
    const Ref<MainMenu> menu = Tes2Menu::instance().as<MainMenu>();
    if (!menu) return;
    turnTable(menu->roomCharacter, static_cast<size_t>(look));
    lookPast(nearer);
}

void FigureStage::turnTable(const List<Ref<Object>>& stands, size_t front) const {
    if (front >= stands.size()) return;
    const float part = clamp01(5 * frameTime());
    auto turn = [&](Transform& thing, float angle) {
        thing.setLocalRotation(nlerp(thing.localRotation(), rotationFromAngles({0, angle, 0}), part));
    };
    constexpr float betweenStands = 90;
    const float turned = betweenStands * static_cast<float>(front);
    turn(stands[0]->parent()->transform(), turned);
    turn(stands[front]->transform(), yaw_ - turned);
}

void FigureStage::lookPast(Vector3 nearer) {
    const Ref<Camera> camera = Camera::main();
    const auto middle = ui::middleOf(*stage);
    if (!camera || !middle) return;
    Transform& pose = camera->transform();
    if (!street_) street_ = pose.position();
    const float distance = 4.5f - nearer.z;    // distance of the camera from the figure
    const float share = middle->x / static_cast<float>(screen().width());
    const Vector3 aside = camera->fromViewport({0.5f, 0.5f, distance}) - camera->fromViewport({share, 0.5f, distance});
    const Vector3 place = *street_ + aside + pose.rotation() * nearer;
    pose.setPosition(lerp(pose.position(), place, clamp01(6 * frameTime())));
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

// Looks at a point behind the camera, so that the head turns only a little.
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
