/*
 * Turns a camera's settings and the pose of its object into a view, and converts between world,
 * viewport and screen positions. The size in pixels comes from the target, or from the screen
 * without one, and feeds both the aspect and the screen functions. Those only scale and leave the
 * work to the viewport functions. fromViewport() undoes toViewport() directly from the field of
 * view or the orthographic size, without inverting a matrix.
 */
#include "engine/graphics/Camera.h"

#include "engine/graphics/DrawList.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/RenderTexture.h"

#include "engine/graphics/Screen.h"
#include "engine/scene/World.h"

namespace tess {

void Camera::describe(Describe<Camera>& camera) {
    camera.field("fieldOfView", &Camera::fieldOfView)
        .field("nearPlane", &Camera::nearPlane)
        .field("farPlane", &Camera::farPlane)
        .field("isOrthographic", &Camera::isOrthographic)
        .field("orthographicSize", &Camera::orthographicSize)
        .field("order", &Camera::order)
        .field("layers", &Camera::layers)
        .field("stillLayers", &Camera::stillLayers)
        .field("backdrop", &Camera::backdrop)
        .field("color", &Camera::color)
        .field("target", &Camera::target)
        .field("hdr", &Camera::hdr)
        .field("renderPath", &Camera::renderPath);
}

// The layer must be from 0 to 31, since it selects one bit of a 32-bit number.
void Camera::showLayer(int layer, bool shown) {
    uint32_t bit = 1u << layer;
    layers = shown ? layers | bit : layers & ~bit;
}

Vector2 Camera::pixels() const {
    return target ? Vector2(target->width(), target->height()) : Vector2(screen().width(), screen().height());
}

float Camera::aspect() const {
    Vector2 size = pixels();
    return size.x / size.y;
}

Matrix4 Camera::projection() const {
    return isOrthographic ? orthographic(orthographicSize, aspect(), nearPlane, farPlane)
                          : perspective(fieldOfView, aspect(), nearPlane, farPlane);
}

View Camera::view() const {
    const Transform& place = transform();
    Matrix4 pose = poseMatrix(place.position(), place.rotation(), one);    // the scale of the camera's object has no effect
    return View(glm::inverse(pose), projection(), place.position(), place.forward());
}

void Camera::collect(DrawList& list) const { list.collect(layers, stillLayers); }

Vector3 Camera::toViewport(Vector3 point) const {
    View seen = view();
    Vector4 clip = seen.toClip * Vector4(point, 1);
    // A point level with the eye would divide by zero. Behind the eye, w is negative in a
    // perspective view and mirrors x and y, so look at z before using them.
    float width = clip.w == 0 ? 1e-6f : clip.w;
    return {clip.x / width * 0.5f + 0.5f, clip.y / width * 0.5f + 0.5f, seen.depthOf(point)};
}

// The 1 leaves z in metres; only x and y become pixels.
Vector3 Camera::toScreen(Vector3 point) const { return toViewport(point) * Vector3(pixels(), 1); }

Vector3 Camera::fromViewport(Vector3 place) const {
    // Half the height of the view at that distance: 60 degrees and 10 metres give 10 times the
    // tangent of 30 degrees, about 5.77.
    float height = isOrthographic ? orthographicSize : place.z * std::tan(glm::radians(fieldOfView) / 2);
    Vector3 local((place.x * 2 - 1) * height * aspect(), (place.y * 2 - 1) * height, place.z);
    return transform().position() + transform().rotation() * local;
}

Vector3 Camera::fromScreen(Vector3 place) const { return fromViewport(place / Vector3(pixels(), 1)); }

Ray Camera::viewportRay(Vector2 place) const {
    Vector3 start = fromViewport({place, nearPlane});
    // The second point has the same viewport place but lies one metre deeper. That gives spreading
    // rays in perspective and parallel ones in an orthographic view.
    return {start, normalized(fromViewport({place, nearPlane + 1}) - start)};
}

Ray Camera::screenRay(Vector2 place) const { return viewportRay(place / pixels()); }

Ref<Camera> Camera::main() {
    static const Name tag = "MainCamera";
    for (Ref<Object> object : world().tagged(tag)) {
        Ref<Camera> camera = object->get<Camera>();
        // Tagged objects without a live camera are passed over.
        if (camera && camera->isLive()) return camera;
    }
    return {};
}

}
