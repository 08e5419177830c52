#pragma once

#include "engine/graphics/Camera.h"
#include "engine/ui/StandIn.h"

namespace tess {

// Shows the panels on its layers, and finds what the pointer is on. Without layers of its own it shows that of its object.
class UiCamera : public Camera {
    COMPONENT(UiCamera, Camera)

public:
    UiCamera();
    static UiCamera& standIn() { return standInOf<UiCamera>(); }

    static Ref<UiCamera> current();             // the one in front
    static std::vector<Ref<UiCamera>> all();    // live ones, in order of creation
    static Ref<UiCamera> forLayer(int layer);
    static std::vector<UiCamera*> fromFrontToBack();

    Vector3 toWorld(Vector2 pixels) const;    // on the plane of the widgets
    void collect(DrawList& list) const override;

protected:
    void created() override;
};

}
