#include "game/menus/ChestRoom.h"

#include "engine/base/Clock.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Material.h"

#include <cmath>

namespace tess {

void ChestRoom::describe(Describe<ChestRoom>& room) {
    room.field("place", &ChestRoom::place)
        .field("chest", &ChestRoom::chest)
        .field("looks", &ChestRoom::looks)
        .field("glow", &ChestRoom::glow)
        .field("lidSound", &ChestRoom::lidSound);
}

void ChestRoom::open(bool isOpen) {
    place->setActive(isOpen);
    if (!isOpen) lookUp(0);
    level_ = {};
}

// The camera looks up, since the things from the chest stand above it.
void ChestRoom::lookUp(float part) {
    constexpr float highest = 9;    // degrees
    const Ref<Camera> camera = Camera::main();
    if (!camera) return;
    Transform& pose = camera->transform();
    if (!level_) level_ = pose.localAngles();
    pose.setLocalAngles(*level_ - Vector3(highest * part, 0, 0));
}

void ChestRoom::show(int rarity, Color light) {
    if (static_cast<size_t>(rarity) < looks.size()) chest->setMaterial(looks[rarity]);
    glow->color = light;
    isLifted_ = false;
    lid_ = 0;
    shownAt_ = gameTime();
}

void ChestRoom::lift() {
    isLifted_ = true;
    lidSound->play();
}

void ChestRoom::update() {
    if (!place->isActive()) return;
    constexpr float liftTime = 0.4f, pause = 2, trembleTime = 0.35f;
    if (isLifted_) lid_ = std::max(lid_ + lifted * frameTime() / liftTime, lifted);
    const float waited = std::fmod(gameTime() - shownAt_, pause) - (pause - trembleTime);
    const float tremble = isLifted_ || waited < 0 ? 0 : std::sin(waited * 60) * (1 - waited / trembleTime);
    const float bump = isLifted_ ? 0 : std::max(0.f, tremble);
    chest->transform().setLocalAngles({0, 158, tremble * 1.6f});
    if (Ref<Object> lid = chest->bone("Lid")) lid->transform().setLocalAngles({lid_ - bump * 5, 0, 0});
    constexpr float brightest = 1.6f;
    glow->intensity = brightest * lid_ / lifted;
    lookUp(lid_ / lifted);
}

}
