#pragma once

#include "engine/animation/AnimationClip.h"

namespace tess {

// The condition of a transition: parts joined by "and". A part is a parameter ("IsJump", "not Wall"), a comparison
// ("Speed above 0.2", "Weapon is 3", "Weapon not 3"), or "end", which is true once the clip has ended.
class Conditions {
public:
    struct Term {
        enum class Test : uint8_t { on, off, above, below, is, isNot, end };
        Name parameter;
        Test test = Test::on;
        float value = 0;
        int index = -1;    // index of the parameter
    };
    void parse(std::string_view text, Links& links);
    std::string print(Links& links) const;
    std::vector<Term> terms;
};

struct Transition {
    Name to;
    Conditions when;
    float blend = 0.12f;    // seconds
    int target = -1;
    static void describe(Describe<Transition>& transition);
};

// A clip of a state that mixes several. The clip's weight depends on how near two parameters are to its place.
struct MixedClip {
    Asset<AnimationClip> clip;
    Vector2 at{0};
    static void describe(Describe<MixedClip>& mixed);
};

struct AnimatorState {
    Name name;
    Asset<AnimationClip> clip;    // without a clip the layers below show through
    List<MixedClip> mix;          // several clips in place of `clip`
    List<Name> by;                // the one or two parameters of the mix
    float speed = 1;
    Name speedBy;    // the parameter that multiplies the speed
    List<Transition> go;
    int byIndex[2] = {-1, -1};
    int speedIndex = -1;
    static void describe(Describe<AnimatorState>& state);
};

struct AnimatorLayer {
    Name name;
    bool adds = false;    // adds to the layers below instead of replacing their poses of the same parts
    List<AnimatorState> state;
    List<Transition> go;    // transitions that are possible in every state
    static void describe(Describe<AnimatorLayer>& layer);
};

// The parameters that code sets, and layers of states. Each layer is in one state at a time and begins with its first state.
// Where clips of several layers move the same part, the last layer wins.
//
//     <AnimatorController floats="Speed X Z" triggers="Shoot">
//       <layer name="legs">
//         <state name="stand" clip="animations/stand"> <go to="run" when="Speed above 0.2"/> </state>
//         <state name="run" by="X Z">
//           <mix clip="animations/run" at="0 5"/> <mix clip="animations/run_back" at="0 -4"/>
//           <go to="stand" when="Speed below 0.2" blend="0.2"/>
//         </state>
//       </layer>
//       <layer name="arms">
//         <state name="free"/>
//         <state name="shoot" clip="animations/shoot"> <go to="free" when="end"/> </state>
//         <go to="shoot" when="Shoot" blend="0.05"/>
//       </layer>
//     </AnimatorController>
class AnimatorController : public Resource {
    RECORD(AnimatorController, Resource)

public:
    List<Name> floats, ints, bools, triggers;
    List<AnimatorLayer> layer;

    void loaded() override;

    enum class Kind : uint8_t { decimal, whole, flag, trigger };
    struct Parameter {
        Name name;
        Kind kind;
    };
    const std::vector<Parameter>& parameters() const { return parameters_; }
    int find(Name name, Kind kind) const;    // -1, with one warning, when no parameter has this name and kind

private:
    int indexOf(Name name) const;
    int require(Name name) const;
    void connect(List<Transition>& transitions, const AnimatorLayer& layer);
    std::vector<Parameter> parameters_;
    mutable std::vector<std::pair<Name, Kind>> warned_;
};

// The weight of each place at a point: 1 at the place itself, less on the way to the others. The weights sum up to 1.
std::vector<float> mixWeights(const List<MixedClip>& mix, Vector2 point);

}
