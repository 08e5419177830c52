#pragma once

#include "engine/animation/AnimationClip.h"
#include "engine/scene/Object.h"

#include <vector>

namespace tess {

// The objects that clips move, by name, with the poses they rest in.
class AnimatedParts {
public:
    // The number of a part. A missing part gets a number, too, and is skipped until it exists.
    size_t find(Object& root, Name name);
    void findMissing(Object& root);    // looks again for missing parts, which may be created later
    size_t size() const { return parts_.size(); }
    Object* object(size_t part) const { return parts_[part].object.get(); }

    enum Channels : uint8_t { move = 1, turn = 2, scale = 4 };
    void apply(size_t part, const PartPose& pose, uint8_t channels) const;

private:
    struct Part {
        Name name;
        Ref<Object> object;
        Vector3 position{0};
        Quaternion rotation = noRotation;
        Vector3 scale{1};
        void take(Object& found);
    };
    std::vector<Part> parts_;
};

// A clip with the parts and fields of one figure.
class BoundClip {
public:
    BoundClip(const Asset<AnimationClip>& clip, AnimatedParts& parts, Object& root);

    Asset<AnimationClip> clip;
    std::vector<size_t> parts;    // the part's number for each of clip->parts()

    void setFields(float time) const;

private:
    struct Target {
        const FieldTrack* track;
        Ref<Object> object;
        Ref<Component> component;
        const Field* field;
    };
    std::vector<Target> fields_;
};

}
