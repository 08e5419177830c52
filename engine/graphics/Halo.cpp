#include "engine/graphics/Halo.h"

#include "engine/graphics/DrawList.h"
#include "engine/graphics/Spot.h"
#include "engine/graphics/ribbon.h"

namespace tess {

void Halo::describe(Describe<Halo>& halo) { halo.field("size", &Halo::size).field("color", &Halo::color); }

Bounds Halo::bounds() const { return {transform().position(), Vector3(size)}; }

void Halo::collect(DrawList& list) const {
    const Facing facing(list.view);
    const Vector3 middle = transform().position(), across = facing.right * (size / 2), along = facing.up * (size / 2);
    const Color32 light = toBytes(color);
    batch_.clear();
    batch_.use(softGlow(), Blend::add);
    batch_.add({BatchVertex{middle - across - along, {0, 0}, light},
                {middle - across + along, {0, 1}, light},
                {middle + across + along, {1, 1}, light},
                {middle + across - along, {1, 0}, light}});
    list.add(batch_, Matrix4(1));
}

}
