#pragma once

#include "engine/navigation/NavigationLink.h"

namespace tess {

// A link of the navigation mesh with the animations for crossing it from either end.
class AnimatedNavLink : public NavigationLink {
    COMPONENT(AnimatedNavLink, NavigationLink)

public:
    std::string animation_FromStart, animation_FromEnd;

    bool IsTargetNearStart(Vector3 point) const;    // ignores the rotation and scale of the link's object
    const std::string& GetAnimName(Vector3 character) const;
};

}
