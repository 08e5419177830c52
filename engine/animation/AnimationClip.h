#pragma once

#include "engine/animation/Keys.h"
#include "engine/base/Asset.h"
#include "engine/base/List.h"

namespace tess {

// What one part does, as a text file says it.
struct PartTrack {
    Name part;    // an object below the animated one, at any depth; empty for that one itself
    Keys keys;
    Easing ease = Easing::smooth;
    float mirror = -1;    // 0 to 1: the limb of the other side does the same, this part of the length later
    static void describe(Describe<PartTrack>& track);
};

// Any number, vector or colour of a component: field="Light.intensity". Without a field it switches the object on and off.
struct FieldTrack {
    Name part;
    std::string field;
    Keys keys;
    Easing ease = Easing::smooth;
    static void describe(Describe<FieldTrack>& track);
};

// Calls a method of the animated object.
struct ClipEvent {
    float at = 0;
    Name call;
    static void describe(Describe<ClipEvent>& event);
};

// The place of a part against its rest.
struct PartPose {
    Vector3 move{0};
    Quaternion turn = noRotation;
    Vector3 scale{1};
};

// How parts move against the pose in which they were made, so that one clip fits figures of any size. A single number
// moves up, turns about x (a limb swings back) or scales evenly.
//
//     <AnimationClip length="0.6" loop="true">
//       <turn part="Rig L Thigh" mirror="0.5" keys="0: -35, 0.3: 35"/>     the right leg follows half a length later
//       <move part="Rig Spine" keys="0: 0, 0.15: 0.04, 0.3: 0, 0.45: 0.04"/>
//       <show part="dust" keys="0: yes, 0.1: no"/>
//       <event at="0.3" call="AE_Step"/>
//     </AnimationClip>
class AnimationClip : public Resource {
    RECORD(AnimationClip, Resource)

public:
    float length = 0;    // seconds; without one, up to the last key or event
    bool loop = false;
    List<PartTrack> move, turn, scale;
    List<FieldTrack> show, set;
    List<ClipEvent> event;

    void loaded() override;

    // The same by part, mirrored ones included.
    struct Channel {
        Keys keys;
        Easing ease = Easing::smooth;
        Vector3 sign{1};
        float delay = 0;
    };
    struct Part {
        Name name;
        Channel move, turn, scale;
        bool isStill = false;    // one key each: it holds this pose
        PartPose pose{};
    };
    const std::vector<Part>& parts() const { return parts_; }

private:
    Part& partNamed(Name name);
    void add(const List<PartTrack>& tracks, Channel Part::*channel, Vector4 spread, Vector3 mirrored);
    std::vector<Part> parts_;
};

PartPose poseAt(const AnimationClip& clip, const AnimationClip::Part& part, float time);

// "Rig L Hand" for "Rig R Hand", "leftFoot" for "rightFoot"; empty for a name without a side.
std::string otherSide(const std::string& name);

// Where a clip is while it plays, from 0 to 1.
struct Playhead {
    float phase = 0;
    bool begun = false;

    // Notes the calls on the way. False once a clip that doesn't loop has ended.
    bool advance(const AnimationClip& clip, float seconds, std::vector<Name>& calls);
    float timeIn(const AnimationClip& clip) const { return phase * clip.length; }
};

}
