#pragma once

#include "engine/base/Asset.h"
#include "engine/scene/Object.h"

#include <memory>

namespace tess {

// A tree of objects to make copies of. It can be searched, read and changed without copying it; later copies show the
// changes.
class Template : public Resource {
    RECORD(Template, Resource)

public:
    Template() = default;
    explicit Template(std::unique_ptr<Object> root) : root_(std::move(root)) {}
    Object& root() const;

    // A short name for a field deep inside, which copies in text files then have as an attribute.
    struct Exposed {
        std::string name;
        std::string part;    // path below the root, empty for the root
        Name component;
        Name field;
    };
    std::vector<Exposed> exposed;

protected:
    void unload() override { root_.reset(); }

private:
    std::unique_ptr<Object> root_;
};

// The copy is named "name(copy)", has the active flag of its original, and lives on return: fields set now are there
// before its first frame.
Object& copy(const Asset<Template>& original, Vector3 position = zero, Quaternion rotation = noRotation);
// Below a parent: local position zero, no rotation, scale 1, and the layer of the parent.
Object& copy(const Asset<Template>& original, Object& parent);
Object& copy(const Object& original, Vector3 position, Quaternion rotation = noRotation);
Object& copy(const Object& original, Object& parent);

// The same tree again, in no scene: described fields are copied, handles within the tree point into the copy.
std::unique_ptr<Object> duplicate(const Object& original);

}
