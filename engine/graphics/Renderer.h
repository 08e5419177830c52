#pragma once

#include "engine/scene/Component.h"

namespace tess {

class DrawList;
class Material;

// What an object looks like. Each class tells in collect() what to draw; a camera asks for it when it shows the layer of
// the object and sees the bounds. Derived classes that override enabled() or disabled() call these, too.
class Renderer : public Component {
    COMPONENT(Renderer, Component)

public:
    // As it was set; may be shared with others, and then a change shows everywhere.
    const Asset<Material>& sharedMaterial() const { return material_; }
    void setMaterial(Asset<Material> material);
    // The renderer's own copy, made by the first call: for changes that concern this object alone.
    const Asset<Material>& material();

    virtual Bounds bounds() const = 0;                 // in the world
    virtual void collect(DrawList& list) const = 0;    // also without a display
    bool isVisible() const;                            // to a camera, in this frame or the last one

    static const std::vector<Renderer*>& live();
    static uint64_t changes();    // of that list, so far

protected:
    void enabled() override;
    void disabled() override;
    const Material& usedMaterial() const;    // a plain one where none is set

private:
    friend class DrawList;
    Vector3 lightHere(const Bounds& bounds) const;

    Asset<Material> material_;
    bool isOwn_ = false;
    size_t place_ = 0;               // in live()
    mutable uint64_t seenIn_ = 0;    // number of the frame after
    mutable Vector3 litAt_{0}, wanted_{0}, light_{0};
};

// On and off for everything that an object and its descendants show.
void showAll(Object& object, bool shown);

}
