#pragma once

#include "engine/base/List.h"
#include "engine/scene/Template.h"
#include "engine/ui/StandIn.h"
#include "game/rules/BattleListener.h"

namespace tess {

// Marks places of the world on the screen. What lies outside of it is marked at its rim.
class HUDPoints : public BattleListener {
    COMPONENT(HUDPoints, BattleListener)

public:
    List<Vector3> list;    // the places
    void placesMarked(const std::vector<Vector3>& places) override { list.assign(places.begin(), places.end()); }
    Asset<Template> marker;
    float bor = 50;    // pixels that markers keep from the rim
    void Remove();     // forgets all places

    // Place at the screen's rim on the way from its middle to a point.
    static Vector2 ScreenPointEdgeClamp(Vector2 point, float edge);

protected:
    void lateUpdate() override;    // the camera has moved

private:
    Vector2 placeOf(Vector3 seen) const;
    List<Ref<Object>> uipoints;
};

}
