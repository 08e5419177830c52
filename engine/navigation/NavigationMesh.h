#pragma once

#include "engine/navigation/NavigationMap.h"
#include "engine/scene/Component.h"

#include <vector>

namespace tess {

class NavigationAgent;

// The ground of the running scene, on which the agents walk. Without a map it makes one of the colliders when the scene
// starts, which takes a moment.
class NavigationMesh : public Component {
    COMPONENT(NavigationMesh, Component)

public:
    NavigationMesh();
    ~NavigationMesh() override;
    static Ref<NavigationMesh> current();

    const Asset<NavigationMap>& map() const { return map_; }
    void setMap(Asset<NavigationMap> map);

protected:
    void enabled() override;
    void start() override;
    void update() override;
    void disabled() override;

private:
    friend class NavigationAgent;
    struct Crowd;
    void open();
    void close();

    Asset<NavigationMap> map_;
    std::unique_ptr<Crowd> crowd_;
};

namespace navigation {

// The nearest point on the ground of the running scene, none when there is none within the radius.
std::optional<Vector3> sample(Vector3 point, float radius, uint32_t areas = NavigationMap::allAreas);

}

}
