#pragma once

#include "engine/base/FieldType.h"
#include "engine/graphics/View.h"
#include "engine/scene/Component.h"

namespace tess {

class DrawList;
class RenderTexture;

// The background of a camera's picture.
enum class Backdrop : uint8_t {
    sky,
    color,
    picture    // the picture of earlier cameras stays; only the depth is cleared
};
inline EnumNames enumNames(Backdrop) { return {{"sky", 0}, {"color", 1}, {"picture", 2}}; }

// Looks along the forward axis of its object. Live cameras draw one after the other, by `order`. Viewport positions go from
// 0, 0 at the lower left to 1, 1; screen positions are pixels from the lower left. All functions work without a display.
class Camera : public Component {
    COMPONENT(Camera, Component)

public:
    float fieldOfView = 60;    // from bottom to top, in degrees
    float nearPlane = 0.1f, farPlane = 500;
    bool isOrthographic = false;
    float orthographicSize = 5;    // half the height, in metres
    int order = 0;                 // cameras with a higher order draw later, over the others
    uint32_t layers = ~0u;         // one bit for each visible layer
    // The layers whose objects never change. A camera that stays where it is draws their solid surfaces only once.
    uint32_t stillLayers = 0;
    Backdrop backdrop = Backdrop::sky;
    Color color{0, 0, 0, 1};
    Asset<RenderTexture> target;    // none: the screen
    bool hdr = false;               // stored only; has no effect
    int renderPath = 0;             // stored only; has no effect

    void showLayer(int layer, bool shown);
    bool showsLayer(int layer) const { return layers >> layer & 1; }

    Vector3 toViewport(Vector3 point) const;    // z: metres in front of the camera, negative behind it
    Vector3 toScreen(Vector3 point) const;
    Vector3 fromViewport(Vector3 place) const;    // z: metres in front of the camera
    Vector3 fromScreen(Vector3 place) const;
    Ray viewportRay(Vector2 place) const;    // the ray starts at the near plane
    Ray screenRay(Vector2 place) const;

    float aspect() const;
    View view() const;
    virtual void collect(DrawList& list) const;    // adds what this camera draws

    // The first live camera whose object is tagged "MainCamera"; none when there is none.
    static Ref<Camera> main();

private:
    Vector2 pixels() const;
    Matrix4 projection() const;
};

}
