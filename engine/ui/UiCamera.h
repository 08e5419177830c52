#pragma once

#include "engine/graphics/Camera.h"
#include "engine/ui/StandIn.h"

namespace tess {

// Shows an interface and finds what the pointer is on. The camera of its object looks straight ahead at the whole of it.
class UiCamera : public Component {
    COMPONENT(UiCamera, Component)

public:
    static UiCamera& standIn() { return standInOf<UiCamera>(); }

    // That of the event that runs, else the one in front.
    static Ref<UiCamera> current();
    static std::vector<Ref<UiCamera>> all();        // live ones, in order of creation
    static Ref<UiCamera> forLayer(int layer);
    static std::vector<UiCamera*> fromFrontToBack();

    Ref<Camera> camera() const { return get<Camera>(); }
    bool shows(int layer) const { return camera() && camera()->showsLayer(layer); }
    Vector3 toWorld(Vector2 pixels) const;          // on the plane of the widgets

protected:
    void created() override;
};

}
