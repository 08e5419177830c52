#pragma once

#include "engine/navigation/NavigationLink.h"

namespace tess {

// A link that names the motions for crossing it from either end.
class AnimatedNavLink : public NavigationLink {
    COMPONENT(AnimatedNavLink, NavigationLink)

public:
    std::string animation_FromStart, animation_FromEnd;

    bool IsTargetNearStart(Vector3 point) const;    // as if the link's object was neither turned nor scaled
    const std::string& GetAnimName(Vector3 character) const;
};

}
