#pragma once

#include "engine/base/List.h"
#include "engine/graphics/Batch.h"
#include "engine/graphics/Renderer.h"

#include <deque>

namespace tess {

// A band along the latest way of its object: behind rockets, blades, thrown things.
class Trail : public Renderer {
    COMPONENT(Trail, Renderer)

public:
    float seconds = 0.5f;      // how long each place stays visible
    bool emits = true;         // false: the existing trail fades
    Vector2 width{0.1f, 0};    // metres, at the object and at the end
    List<Color> colors;        // from the object to the end
    bool glows = false;

    void clear() { places_.clear(); }

    Bounds bounds() const override;
    void collect(DrawList& list) const override;

protected:
    void enabled() override;
    void lateUpdate() override;

private:
    struct Place {
        Vector3 position;
        float since;
    };
    std::deque<Place> places_;    // newest place first
    mutable Batch batch_;
};

}
