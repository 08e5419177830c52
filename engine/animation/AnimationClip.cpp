#include "engine/animation/AnimationClip.h"

#include <algorithm>
#include <cmath>

namespace tess {

void PartTrack::describe(Describe<PartTrack>& track) {
    track.field("part", &PartTrack::part)
        .field("keys", &PartTrack::keys)
        .field("ease", &PartTrack::ease)
        .field("mirror", &PartTrack::mirror);
}

void FieldTrack::describe(Describe<FieldTrack>& track) {
    track.field("part", &FieldTrack::part)
        .field("field", &FieldTrack::field)
        .field("keys", &FieldTrack::keys)
        .field("ease", &FieldTrack::ease);
}

void ClipEvent::describe(Describe<ClipEvent>& event) { event.field("at", &ClipEvent::at).field("call", &ClipEvent::call); }

void AnimationClip::describe(Describe<AnimationClip>& clip) {
    clip.field("length", &AnimationClip::length)
        .field("loop", &AnimationClip::loop)
        .field("move", &AnimationClip::move)
        .field("turn", &AnimationClip::turn)
        .field("scale", &AnimationClip::scale)
        .field("show", &AnimationClip::show)
        .field("set", &AnimationClip::set)
        .field("event", &AnimationClip::event);
}

std::string otherSide(const std::string& name) {
    static const std::pair<const char*, const char*> sides[] = {{" L ", " R "}, {"Left", "Right"}, {"left", "right"}};
    for (auto [left, right] : sides) {
        for (auto [from, to] : {std::pair(left, right), std::pair(right, left)}) {
            size_t at = name.find(from);
            if (at != std::string::npos) return std::string(name).replace(at, std::string_view(from).size(), to);
        }
    }
    return {};
}

AnimationClip::Part& AnimationClip::partNamed(Name name) {
    for (Part& part : parts_) {
        if (part.name == name) return part;
    }
    return parts_.emplace_back(Part{name, {}, {}, {}});
}

void AnimationClip::add(const List<PartTrack>& tracks, Channel Part::* channel, Vector4 spread, Vector3 mirrored) {
    for (const PartTrack& track : tracks) {
        Channel added{track.keys, track.ease};
        added.keys.spread(spread);
        if (added.keys.width() < 3)
            throw std::invalid_argument("the keys of \"" + track.part.text() + "\" need one number or three");
        partNamed(track.part).*channel = added;
        if (track.mirror < 0) continue;
        std::string other = otherSide(track.part.text());
        if (other.empty()) throw std::invalid_argument("\"" + track.part.text() + "\" has no side to mirror");
        added.sign = mirrored;
        added.delay = track.mirror;
        partNamed(other).*channel = added;
    }
}

void AnimationClip::loaded() {
    parts_.clear();
    add(move, &Part::move, {0, 1, 0, 0}, {-1, 1, 1});
    add(turn, &Part::turn, {1, 0, 0, 0}, {1, -1, -1});
    add(scale, &Part::scale, {1, 1, 1, 0}, {1, 1, 1});
    for (FieldTrack& track : show) track.ease = Easing::step;

    float last = 0;
    for (const ClipEvent& one : event) last = std::max(last, one.at);
    for (auto* tracks : {&move, &turn, &scale}) {
        for (const PartTrack& track : *tracks) last = std::max(last, track.keys.length());
    }
    for (auto* tracks : {&show, &set}) {
        for (const FieldTrack& track : *tracks) last = std::max(last, track.keys.length());
    }
    if (length == 0) length = last;
    if (last > length) throw std::invalid_argument("a key or an event stands behind the length of the clip");
    for (Part& part : parts_) {
        part.pose = poseAt(*this, part, 0);
        part.isStill =
            std::max({part.move.keys.list().size(), part.turn.keys.list().size(), part.scale.keys.list().size()}) == 1;
    }
}

PartPose poseAt(const AnimationClip& clip, const AnimationClip::Part& part, float time) {
    if (part.isStill) return part.pose;
    auto value = [&](const AnimationClip::Channel& channel) {
        float length = clip.loop ? clip.length : 0, at = time;
        if (channel.delay > 0 && clip.length > 0) at = std::fmod(time + (1 - channel.delay) * clip.length, clip.length);
        return Vector3(channel.keys.at(at, channel.ease, length)) * channel.sign;
    };
    PartPose pose;
    if (part.move.keys.width()) pose.move = value(part.move);
    if (part.turn.keys.width()) pose.turn = rotationFromAngles(value(part.turn));
    if (part.scale.keys.width()) pose.scale = value(part.scale);
    return pose;
}

bool Playhead::advance(const AnimationClip& clip, float seconds, std::vector<Name>& calls) {
    auto note = [&](float from, float to) {
        for (const ClipEvent& event : clip.event) {
            float at = clip.length > 0 ? event.at / clip.length : 0;
            if (at > from && at <= to) calls.push_back(event.call);
        }
    };
    float from = begun ? phase : -1;
    begun = true;
    phase += clip.length > 0 ? seconds / clip.length : 1;
    while (clip.loop && phase >= 1) {
        note(from, 1);
        phase -= 1;
        from = -1;
    }
    phase = std::min(phase, 1.f);
    note(from, phase);
    return clip.loop || phase < 1;
}

}
