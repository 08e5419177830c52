#pragma once

#include "engine/scene/Object.h"

namespace tess {

// The smallest box around all widgets at and below `node`, in the space of `relativeTo` (or of the node itself). Nothing
// there: zero. Texts count with the size that they take.
Bounds bounds(const Object& node, const Object& relativeTo, bool activeOnly = true);
inline Bounds bounds(const Object& node, bool activeOnly = true) { return bounds(node, node, activeOnly); }

}
