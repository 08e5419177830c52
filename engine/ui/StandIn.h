#pragma once

#include "engine/scene/Object.h"

// Through an empty handle, parts of the interface answer defaults and take no changes, so code that drives a screen runs
// without it. A class joins in with
//     static Label& standIn() { return standInOf<Label>(); }
// and setters that go through assign().
namespace tess {

Object& nowhere();    // where the stand-ins are
inline bool isStandIn(const Component& component) { return component.owner() == nowhere(); }

template<class T>
T& standInOf() {
    static T& standIn = nowhere().add<T>();
    return standIn;
}

// False when nothing changes: for an equal value, and for a stand-in.
template<class T, class V>
bool assign(const Component& component, T& field, V&& value) {
    if (field == value || isStandIn(component)) return false;
    field = std::forward<V>(value);
    return true;
}

}
