#pragma once

#include "engine/animation/AnimatedParts.h"
#include "engine/animation/AnimatorController.h"
#include "engine/animation/animation.h"

namespace tess {

enum class Bone { head, spine, chest, leftHand, rightHand };

// Runs the states of a controller on the parts below its object. They take their poses anew in each frame: what late
// handlers turn is drawn that way and forgotten.
class Animator : public Animated {
    COMPONENT(Animator, Animated)

public:
    const Asset<AnimatorController>& controller() const { return controller_; }
    void setController(Asset<AnimatorController> controller);    // begins anew, with all parameters at 0

    // A name that the controller doesn't have, or has as another kind, gets one warning and does nothing.
    void setFloat(Name name, float value);
    void setInt(Name name, int value);
    void setBool(Name name, bool value);
    void setTrigger(Name name);    // stays until a transition takes it
    void resetTrigger(Name name);
    bool getBool(Name name) const;
    float getFloat(Name name) const;
    Name state(size_t layer = 0) const;    // where it is, or is on its way to
    std::string states() const;            // of all layers

    // Names of the parts that game code asks for by their role. A figure without a head isn't humanoid.
    Name head, spine, chest, leftHand, rightHand;
    bool isHumanoid() const { return !head.empty(); }
    Ref<Object> bone(Bone role);

    // Turns the head towards a point, as far as a neck can. To be called in the posed handler of each frame.
    void lookAt(Vector3 point, float weight = 1);

protected:
    void animate(std::vector<Name>& calls) override;

private:
    // How much a clip counts in its state.
    struct Share {
        const BoundClip* clip;
        float weight;
    };
    struct Playing {
        int state = 0;
        Playhead head;
        float fade = 1;        // how far it has come in, 0 to 1
        float fadeTime = 0;    // seconds
        bool ended = false;
        std::vector<Share> shares{};
    };
    using Layer = std::vector<Playing>;    // the last one is the state; the others fade below it

    // What one layer wants of a part.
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
    std::vector<uint8_t> channels_;    // by part: what any clip changes
    std::vector<std::unique_ptr<BoundClip>> clips_;
};

}
