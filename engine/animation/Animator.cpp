#include "engine/animation/Animator.h"

#include <algorithm>

namespace tess {

using Kind = AnimatorController::Kind;
using Test = Conditions::Term::Test;

namespace {

constexpr float neckYaw = 75, neckPitch = 45;    // how far a neck turns, in degrees
constexpr size_t mostFading = 4;

}

void Animator::describe(Describe<Animator>& animator) {
    animator.property("controller", &Animator::controller, &Animator::setController)
        .field("head", &Animator::head)
        .field("spine", &Animator::spine)
        .field("chest", &Animator::chest)
        .field("leftHand", &Animator::leftHand)
        .field("rightHand", &Animator::rightHand)
        .method("SetFloat", &Animator::setFloat)
        .method("SetInt", &Animator::setInt)
        .method("SetBool", &Animator::setBool)
        .method("SetTrigger", &Animator::setTrigger)
        .method("States", &Animator::states);
}

void Animator::setController(Asset<AnimatorController> controller) {
    if (controller == controller_ && prepared_) return;
    controller_ = std::move(controller);
    values_.assign(controller_ ? controller_->parameters().size() : 0, 0);
    prepared_ = false;
}

void Animator::set(Name name, Kind kind, float value) {
    int index = controller_ ? controller_->find(name, kind) : -1;
    if (index >= 0) values_[static_cast<size_t>(index)] = value;
}

float Animator::get(Name name, Kind kind) const {
    int index = controller_ ? controller_->find(name, kind) : -1;
    return index < 0 ? 0 : values_[static_cast<size_t>(index)];
}

void Animator::setFloat(Name name, float value) { set(name, Kind::decimal, value); }
void Animator::setInt(Name name, int value) { set(name, Kind::whole, static_cast<float>(value)); }
void Animator::setBool(Name name, bool value) { set(name, Kind::flag, value); }
void Animator::setTrigger(Name name) { set(name, Kind::trigger, 1); }
void Animator::resetTrigger(Name name) { set(name, Kind::trigger, 0); }
bool Animator::getBool(Name name) const { return get(name, Kind::flag) != 0; }
float Animator::getFloat(Name name) const { return get(name, Kind::decimal); }

Name Animator::state(size_t layer) const {
    return layer < layers_.size() ? controller_->layer[layer].state[static_cast<size_t>(layers_[layer].back().state)].name
                                  : Name();
}

std::string Animator::states() const {
    std::string names;
    for (size_t i = 0; i < layers_.size(); ++i) names += (i ? " " : "") + state(i).text();
    return names;
}

Ref<Object> Animator::bone(Bone role) {
    Name names[] = {head, spine, chest, leftHand, rightHand};
    Name name = names[static_cast<int>(role)];
    if (name.empty()) return {};
    size_t part = parts_.find(object(), name);
    if (!parts_.object(part)) parts_.findMissing(object());
    return parts_.object(part);
}

// Parts keep the rest pose that they had when the first controller was set.
void Animator::prepare() {
    prepared_ = true;
    layers_.clear();
    clips_.clear();
    if (!controller_) return;
    layers_.assign(controller_->layer.size(), {Playing{}});
    auto bind = [&](const Asset<AnimationClip>& clip) {
        if (!clip || std::any_of(clips_.begin(), clips_.end(), [&](auto& known) { return known->clip == clip; })) return;
        clips_.push_back(std::make_unique<BoundClip>(clip, parts_, object()));
    };
    for (const AnimatorLayer& layer : controller_->layer) {
        for (const AnimatorState& state : layer.state) {
            bind(state.clip);
            for (const MixedClip& mixed : state.mix) bind(mixed.clip);
        }
    }
    for (Name bone : {head, spine, chest, leftHand, rightHand}) {
        if (!bone.empty()) parts_.find(object(), bone);
    }
    channels_.assign(parts_.size(), AnimatedParts::turn);
    for (const auto& bound : clips_) {
        for (size_t i = 0; i < bound->parts.size(); ++i) {
            const AnimationClip::Part& part = bound->clip->parts()[i];
            if (part.move.keys.width()) channels_[bound->parts[i]] |= AnimatedParts::move;
            if (part.scale.keys.width()) channels_[bound->parts[i]] |= AnimatedParts::scale;
        }
    }
}

const BoundClip& Animator::bound(const Asset<AnimationClip>& clip) const {
    return **std::find_if(clips_.begin(), clips_.end(), [&](auto& known) { return known->clip == clip; });
}

void Animator::share(const AnimatorState& state, std::vector<Share>& shares) const {
    shares.clear();
    if (state.clip) shares.push_back({&bound(state.clip), 1});
    if (state.mix.empty()) return;
    Vector2 point(0);
    for (int i = 0; i < 2; ++i) {
        if (state.byIndex[i] >= 0) point[i] = values_[static_cast<size_t>(state.byIndex[i])];
    }
    std::vector<float> weights = mixWeights(state.mix, point);
    for (size_t i = 0; i < weights.size(); ++i) {
        if (weights[i] > 0 && state.mix[i].clip) shares.push_back({&bound(state.mix[i].clip), weights[i]});
    }
}

void Animator::animate(std::vector<Name>& calls) {
    if (!prepared_) prepare();
    if (!controller_) return;
    for (size_t i = 0; i < layers_.size(); ++i) advance(controller_->layer[i], layers_[i], calls);
    for (int trigger : usedTriggers_) values_[static_cast<size_t>(trigger)] = 0;
    usedTriggers_.clear();
    pose();
}

void Animator::advance(const AnimatorLayer& layer, Layer& playing, std::vector<Name>& calls) {
    std::vector<Name> faded;    // receives the calls of clips that fade out; they are dropped
    for (Playing& one : playing) {
        const AnimatorState& state = layer.state[static_cast<size_t>(one.state)];
        one.fade = one.fadeTime > 0 ? std::min(one.fade + frameTime() / one.fadeTime, 1.f) : 1;
        share(state, one.shares);
        if (one.shares.empty()) {
            one.ended = true;
            continue;
        }
        // Blended clips are stretched to their common (weighted) length, so that steps coincide.
        float length = 0;
        const Share* main = &one.shares[0];
        for (const Share& share : one.shares) {
            length += share.weight * share.clip->clip->length;
            if (share.weight > main->weight) main = &share;
        }
        const AnimationClip& clip = *main->clip->clip;
        float speed = state.speed * (state.speedIndex < 0 ? 1 : values_[static_cast<size_t>(state.speedIndex)]);
        float seconds = frameTime() * std::max(speed, 0.f) * (length > 0 ? clip.length / length : 1);
        one.ended = !one.head.advance(clip, seconds, &one == &playing.back() ? calls : faded);
        if (&one == &playing.back()) main->clip->setFields(one.head.timeIn(clip));
    }
    if (playing.back().fade >= 1) playing.erase(playing.begin(), playing.end() - 1);

    if (const Transition* next = nextTransition(layer, playing.back())) {
        for (const Conditions::Term& term : next->when.terms) {
            if (term.index >= 0 && controller_->parameters()[static_cast<size_t>(term.index)].kind == Kind::trigger)
                usedTriggers_.push_back(term.index);
        }
        if (next->blend <= 0) playing.clear();
        if (playing.size() == mostFading) playing.erase(playing.begin());
        playing.push_back({next->target, {}, next->blend > 0 ? 0.f : 1.f, next->blend, false});
        share(layer.state[static_cast<size_t>(next->target)], playing.back().shares);
        parts_.findMissing(object());
    }
}

const Transition* Animator::nextTransition(const AnimatorLayer& layer, const Playing& playing) const {
    for (const Transition& transition : layer.state[static_cast<size_t>(playing.state)].go) {
        if (holds(transition.when, playing)) return &transition;
    }
    for (const Transition& transition : layer.go) {
        // A transition from every state may lead to the current state again, but only when a trigger asks for that.
        bool triggered =
            std::any_of(transition.when.terms.begin(), transition.when.terms.end(), [&](const Conditions::Term& term) {
                return term.index >= 0 && controller_->parameters()[static_cast<size_t>(term.index)].kind == Kind::trigger;
            });
        if ((triggered || transition.target != playing.state) && holds(transition.when, playing)) return &transition;
    }
    return nullptr;
}

bool Animator::holds(const Conditions& conditions, const Playing& playing) const {
    return std::all_of(conditions.terms.begin(), conditions.terms.end(), [&](const Conditions::Term& term) {
        if (term.test == Test::end) return playing.ended;
        float value = values_[static_cast<size_t>(term.index)];
        switch (term.test) {
        case Test::on: return value != 0;
        case Test::off: return value == 0;
        case Test::above: return value > term.value;
        case Test::below: return value < term.value;
        case Test::is: return value == term.value;
        default: return value != term.value;
        }
    });
}

void Animator::pose() {
    std::vector<PartPose> poses(parts_.size());
    std::vector<Layered> wanted(parts_.size());
    for (size_t l = 0; l < layers_.size(); ++l) {
        const AnimatorLayer& layer = controller_->layer[l];
        std::fill(wanted.begin(), wanted.end(), Layered{});
        float left = 1;
        for (auto one = layers_[l].rbegin(); one != layers_[l].rend(); ++one) {
            float weight = left * eased(one->fade, Easing::smooth);
            left -= weight;
            for (const Share& share : one->shares) {
                const AnimationClip& clip = *share.clip->clip;
                for (size_t i = 0; i < share.clip->parts.size(); ++i) {
                    PartPose pose = poseAt(clip, clip.parts()[i], one->head.timeIn(clip));
                    Layered& part = wanted[share.clip->parts[i]];
                    float amount = weight * share.weight;
                    part.move += pose.move * amount;
                    part.scale += pose.scale * amount;
                    part.turn += pose.turn * (glm::dot(part.turn, pose.turn) < 0 ? -amount : amount);
                    part.weight += amount;
                }
            }
        }
        for (size_t i = 0; i < wanted.size(); ++i) {
            const Layered& part = wanted[i];
            if (part.weight <= 0) continue;
            PartPose& pose = poses[i];
            Quaternion turn = glm::normalize(part.turn);
            if (layer.adds) {
                pose.move += part.move;
                pose.turn = pose.turn * slerp(noRotation, turn, part.weight);
                pose.scale *= Vector3(1 - part.weight) + part.scale;
            } else {
                pose.move = pose.move * (1 - part.weight) + part.move;
                pose.turn = part.weight < 1 ? slerp(pose.turn, turn, part.weight) : turn;
                pose.scale = pose.scale * (1 - part.weight) + part.scale;
            }
        }
    }
    for (size_t i = 0; i < poses.size(); ++i) parts_.apply(i, poses[i], channels_[i]);
}

void Animator::lookAt(Vector3 point, float weight) {
    Ref<Object> found = bone(Bone::head);
    if (!found || weight <= 0) return;
    Transform& neck = found->transform();
    Vector3 direction = transform().directionToLocal(point - neck.position());
    if (glm::length(direction) < 1e-4f) return;
    float yaw = std::clamp(yawOf(direction), -neckYaw, neckYaw);
    float pitch = std::clamp(glm::degrees(std::atan2(-direction.y, glm::length(Vector2(direction.x, direction.z)))),
                             -neckPitch, neckPitch);
    Quaternion wanted = transform().rotation() * rotationFromAngles({pitch, yaw, 0});
    neck.setRotation(slerp(neck.rotation(), wanted, weight));
}

}
