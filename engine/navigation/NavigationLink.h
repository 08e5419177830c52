#pragma once

#include "engine/scene/Component.h"

namespace tess {

// A way that the ground doesn't show, like a jump over a gap, both ways between two points of its object. Agents take it by
// themselves once it is baked into the map.
class NavigationLink : public Component {
    COMPONENT(NavigationLink, Component)

public:
    static constexpr Vector3 usualFrom{0, 0, -1}, usualTo{0, 0, 1};
    Vector3 from = usualFrom, to = usualTo;

    Vector3 worldFrom() const { return transform().pointToWorld(from); }
    Vector3 worldTo() const { return transform().pointToWorld(to); }
};

}
