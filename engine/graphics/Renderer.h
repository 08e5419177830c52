#pragma once

#include "engine/scene/Component.h"

namespace tess {

class Cover;
class DrawList;
class Material;

// Draws an object. A camera calls collect() when it shows the object's layer and sees the bounds. Classes that override
// enabled() or disabled() call the base functions, too.
class Renderer : public Component {
    COMPONENT(Renderer, Component)

public:
    // The material that was set. Other renderers may use it, too, and show its changes.
    const Asset<Material>& sharedMaterial() const { return material_; }
    void setMaterial(Asset<Material> material);
    // The renderer's own copy of the material, made by the first call. Change it for effects on this object only.
    const Asset<Material>& material();

    virtual Bounds bounds() const = 0;                 // in the world
    virtual void collect(DrawList& list) const = 0;    // adds the object's items; also called without a display
    virtual void cover(Cover&) const {}                // adds the object's walls, which hide others
    bool isVisible() const;                            // true when a camera saw the object in this frame or the last one

    static const std::vector<Renderer*>& live();
    static uint64_t changes();    // counts the changes of live()
    // Returns a live renderer that no camera has seen yet, and each one only once. Null when there is no other.
    static const Renderer* takeUnseen();

protected:
    void enabled() override;
    void disabled() override;
    const Material& usedMaterial() const;    // a plain material when none is set

private:
    friend class DrawList;
    Vector3 lightHere(const Bounds& bounds) const;

    Asset<Material> material_;
    bool isOwn_ = false, isTaken_ = false;
    size_t place_ = 0;               // index in live()
    mutable uint64_t seenIn_ = 0;    // one more than the number of the last frame that showed the object
    mutable Vector3 litAt_{0}, wanted_{0}, light_{0};
};

// Switches all renderers of an object and its descendants on or off.
void showAll(Object& object, bool shown);

}
