#include "game/ai/AnimatedNavLink.h"

#include "engine/scene/Object.h"

namespace tess {

void AnimatedNavLink::describe(Describe<AnimatedNavLink>& link) {
    link.field("animation_FromStart", &AnimatedNavLink::animation_FromStart)
        .field("animation_FromEnd", &AnimatedNavLink::animation_FromEnd);
}

bool AnimatedNavLink::IsTargetNearStart(Vector3 point) const {
    const Vector3 place = transform().position();
    return glm::distance(point, place + from) < glm::distance(point, place + to);
}

const std::string& AnimatedNavLink::GetAnimName(Vector3 character) const {
    return IsTargetNearStart(character) ? animation_FromStart : animation_FromEnd;
}

}
