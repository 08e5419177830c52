/*
 * Compares the sibling indices from the root downwards; a parent's path is the beginning of its
 * child's and therefore smaller.
 */
#include "engine/ui/hierarchy.h"

namespace tess {

bool standsBefore(const Object& a, const Object& b) {
    auto way = [](const Object* object) {
        std::vector<size_t> way;
        for (; object; object = object->parent()) way.push_back(object->siblingIndex());
        return std::vector<size_t>(way.rbegin(), way.rend());
    };
    return way(&a) < way(&b);
}

}
