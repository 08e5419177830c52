#pragma once

#include "engine/base/List.h"
#include "engine/scene/Template.h"
#include "engine/ui/StandIn.h"
#include "game/rules/BattleListener.h"

namespace tess {

// Marks places of the world on the screen. Places outside of the picture are marked at its edge.
class HUDPoints : public BattleListener {
    COMPONENT(HUDPoints, BattleListener)

public:
    List<Vector3> list;    // marked places
    void placesMarked(const std::vector<Vector3>& places) override { list.assign(places.begin(), places.end()); }
    Asset<Template> marker;
    float bor = 50;    // distance of markers from the edge, in pixels
    void Remove();     // forgets all places

    // The point where the line from the middle of the screen to `point` meets the edge.
    static Vector2 ScreenPointEdgeClamp(Vector2 point, float edge);

protected:
    void lateUpdate() override;    // runs after the camera has moved

private:
    Vector2 placeOf(Vector3 seen) const;
    List<Ref<Object>> uipoints;
};

}
