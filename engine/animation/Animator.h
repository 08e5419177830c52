#pragma once

#include "engine/animation/AnimatedParts.h"
#include "engine/animation/AnimatorController.h"
#include "engine/animation/animation.h"

namespace tess {

enum class Bone { head, spine, chest, leftHand, rightHand };

// Runs the states of a controller on the parts below its object. Parts are posed anew in each frame, so a turn that a late
// handler makes lasts for one frame.
class Animator : public Animated {
    COMPONENT(Animator, Animated)

public:
    const Asset<AnimatorController>& controller() const { return controller_; }
    void setController(Asset<AnimatorController> controller);    // starts the controller with all parameters at 0

    // A parameter that the controller doesn't have, or has as another kind, causes one warning and no change.
    void setFloat(Name name, float value);
    void setInt(Name name, int value);
    void setBool(Name name, bool value);
    void setTrigger(Name name);    // the trigger stays set until a transition uses it
    void resetTrigger(Name name);
    bool getBool(Name name) const;
    float getFloat(Name name) const;
    Name state(size_t layer = 0) const;    // the current state, or the next one during a transition
    std::string states() const;            // the names of all layers' states, for messages

    // Names of the parts that game code asks for by role. Only a figure with a head counts as humanoid.
    Name head, spine, chest, leftHand, rightHand;
    bool isHumanoid() const { return !head.empty(); }
    Ref<Object> bone(Bone role);

    // Turns the head towards a point, as far as a neck can. Call this in the posed handler of each frame.
    void lookAt(Vector3 point, float weight = 1);

protected:
    void animate(std::vector<Name>& calls) override;

private:
    // The weight of a clip within its state.
    struct Share {
        const BoundClip* clip;
        float weight;
    };
    struct Playing {
        int state = 0;
        Playhead head;
        float fade = 1;        // weight of the state while it fades in, 0 to 1
        float fadeTime = 0;    // seconds
        bool ended = false;
        std::vector<Share> shares{};
    };
    using Layer = std::vector<Playing>;    // the last item is the current state; earlier ones fade out below it

    // The pose that one layer gives to a part.
    struct Layered {
        Vector3 move{0};
        Quaternion turn{0, 0, 0, 0};
        Vector3 scale{0};
        float weight = 0;
    };

    void prepare();
    const BoundClip& bound(const Asset<AnimationClip>& clip) const;
    void set(Name name, AnimatorController::Kind kind, float value);
    float get(Name name, AnimatorController::Kind kind) const;
    bool holds(const Conditions& conditions, const Playing& playing) const;
    const Transition* nextTransition(const AnimatorLayer& layer, const Playing& playing) const;
    void share(const AnimatorState& state, std::vector<Share>& shares) const;
    void advance(const AnimatorLayer& layer, Layer& playing, std::vector<Name>& calls);
    void pose();

    Asset<AnimatorController> controller_;
    bool prepared_ = false;
    std::vector<float> values_;    // of all parameters, flags as 0 and 1
    std::vector<int> usedTriggers_;
    std::vector<Layer> layers_;
    AnimatedParts parts_;
    std::vector<uint8_t> channels_;    // for each part, which channels any clip changes
    std::vector<std::unique_ptr<BoundClip>> clips_;
};

}
