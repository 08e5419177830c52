#pragma once

#include "engine/animation/Keys.h"
#include "engine/base/Asset.h"
#include "engine/base/List.h"

namespace tess {

// The movement of one part, as a text file describes it.
struct PartTrack {
    Name part;    // name of an object below the animated one, at any depth; empty: the animated object
    Keys keys;
    Easing ease = Easing::smooth;
    float mirror = -1;    // 0 to 1: the limb of the other side moves alike, this part of the clip's length later
    static void describe(Describe<PartTrack>& track);
};

// Animates a number, vector or colour of a component: field="Light.intensity". Without a field it switches the object.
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

// The pose of a part, relative to its rest pose.
struct PartPose {
    Vector3 move{0};
    Quaternion turn = noRotation;
    Vector3 scale{1};
};

// Describes how parts move relative to their rest pose, so one clip fits figures of any size. Where a key has one number, it
// moves up, turns about x (swings a limb back) or scales evenly.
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
    float length = 0;    // seconds; 0: the clip ends with its last key or event
    bool loop = false;
    List<PartTrack> move, turn, scale;
    List<FieldTrack> show, set;
    List<ClipEvent> event;

    void loaded() override;

    // The tracks sorted by part, with the mirrored ones.
    struct Channel {
        Keys keys;
        Easing ease = Easing::smooth;
        Vector3 sign{1};
        float delay = 0;
    };
    struct Part {
        Name name;
        Channel move, turn, scale;
        bool isStill = false;    // the track has one key and holds this pose
        PartPose pose{};
    };
    const std::vector<Part>& parts() const { return parts_; }

private:
    Part& partNamed(Name name);
    void add(const List<PartTrack>& tracks, Channel Part::* channel, Vector4 spread, Vector3 mirrored);
    std::vector<Part> parts_;
};

PartPose poseAt(const AnimationClip& clip, const AnimationClip::Part& part, float time);

// "Rig L Hand" for "Rig R Hand", "leftFoot" for "rightFoot"; empty for a name without a side.
std::string otherSide(const std::string& name);

// The position within a playing clip, from 0 to 1.
struct Playhead {
    float phase = 0;
    bool begun = false;

    // Moves on and collects the calls that it passes. False once a clip that doesn't loop has ended.
    bool advance(const AnimationClip& clip, float seconds, std::vector<Name>& calls);
    float timeIn(const AnimationClip& clip) const { return phase * clip.length; }
};

}
