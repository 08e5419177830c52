#pragma once

#include "engine/base/maths.h"

#include <vector>

namespace tess {

class Object;

// Told when an object's place in the world has changed. The next notice comes only after somebody has read the new
// place, so a watcher notes the object and reads it later.
struct PoseWatcher {
    virtual ~PoseWatcher() = default;
    virtual void poseChanged(Object& object) = 0;
};

// Where an object is: relative to its parent, and in the world.
class Transform {
public:
    Vector3 localPosition() const { return localPosition_; }
    Quaternion localRotation() const { return localRotation_; }
    Vector3 localAngles() const { return anglesOf(localRotation_); }
    Vector3 localScale() const { return localScale_; }
    void setLocalPosition(Vector3 position);
    void setLocalRotation(Quaternion rotation);
    void setLocalAngles(Vector3 degrees) { setLocalRotation(rotationFromAngles(degrees)); }
    void setLocalScale(Vector3 scale);

    Vector3 position() const { return Vector3(matrix()[3]); }
    Quaternion rotation() const;
    Vector3 angles() const { return anglesOf(rotation()); }
    Vector3 scale() const;
    void setPosition(Vector3 position);
    void setRotation(Quaternion rotation);
    void setRotation(Vector3 degrees) { setRotation(rotationFromAngles(degrees)); }
    void setPose(Vector3 position, Quaternion rotation);

    Vector3 right() const { return rotation() * tess::right; }
    Vector3 up() const { return rotation() * tess::up; }
    Vector3 forward() const { return rotation() * tess::forward; }
    void lookAt(Vector3 point, Vector3 up = tess::up);
    void turn(Vector3 degrees) { setLocalRotation(localRotation_ * rotationFromAngles(degrees)); }

    const Matrix4& matrix() const;    // from here to the world
    Matrix4 inverseMatrix() const { return glm::inverse(matrix()); }
    Vector3 pointToWorld(Vector3 point) const { return Vector3(matrix() * Vector4(point, 1)); }
    Vector3 pointToLocal(Vector3 point) const { return Vector3(inverseMatrix() * Vector4(point, 1)); }
    Vector3 directionToWorld(Vector3 direction) const { return rotation() * direction; }
    Vector3 directionToLocal(Vector3 direction) const { return glm::inverse(rotation()) * direction; }

    void watch(PoseWatcher& watcher) { watchers_.push_back(&watcher); }
    void unwatch(PoseWatcher& watcher) { std::erase(watchers_, &watcher); }

private:
    friend class Object;
    friend class World;
    explicit Transform(Object& object) : object_(object) {}
    const Transform* parent() const;
    void changed();
    void validate() const;

    Object& object_;
    Vector3 localPosition_{0};
    Quaternion localRotation_ = noRotation;
    Vector3 localScale_{1};
    mutable bool valid_ = false;
    mutable Quaternion rotation_ = noRotation;
    mutable Matrix4 matrix_{1};
    std::vector<PoseWatcher*> watchers_;
};

}
