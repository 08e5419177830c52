#include "engine/animation/animation.h"

#include "engine/scene/World.h"

namespace tess {

void Animated::describe(Describe<Animated>&) {}

void runAnimations() {
    std::vector<std::pair<Ref<Animated>, Name>> calls;
    std::vector<Name> noted;
    for (const Ref<Animated>& animated : world().all<Animated>()) {
        if (!animated || !animated->isLive()) continue;
        guarded(*animated, "animate", [&] { animated->animate(noted); });
        for (Name name : noted) calls.emplace_back(animated, name);
        noted.clear();
    }
    for (auto& [animated, name] : calls) {
        if (animated && animated->isLive()) animated->object().send(name);
    }
}

}
