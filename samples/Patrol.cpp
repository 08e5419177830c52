#include "samples/Patrol.h"

#include "engine/graphics/MeshRenderer.h"
#include "engine/scene/Object.h"

namespace tess::samples {

void Patrol::describe(Describe<Patrol>& patrol) {
    patrol.field("way", &Patrol::way).field("speed", &Patrol::speed).field("carries", &Patrol::carries);
}

void Patrol::start() {
    animator_ = get<Animator>();
    if (!carries) return;
    animator_->setInt("Weapon", 2);
    animator_->bone(Bone::rightHand)->addChild("Weapon").add<MeshRenderer>().mesh = carries;
}

void Patrol::update() {
    if (way.empty()) return;
    Vector3 place = transform().position(), goal = way[next_ % way.size()];
    if (glm::distance(place, goal) < 0.1f) ++next_;
    transform().setPosition(moveTowards(place, goal, speed * frameTime()));
    transform().setRotation(rotateTowards(transform().rotation(), lookRotation(goal - place), 270 * frameTime()));
    animator_->setFloat("Z", speed);
}

}
