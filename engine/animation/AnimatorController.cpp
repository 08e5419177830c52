/*
 * Turns the written conditions of transitions into terms and back, names the fields of the
 * controller's parts, and links up a controller once it is loaded. Parsing keeps names only;
 * loaded() first builds one table of all parameters and then resolves names to indexes into it and
 * into each layer's states. A bad reference throws during this linking, while a failed find()
 * costs one warning and returns -1. mixWeights() stands apart and uses no state of the controller.
 */
#include "engine/animation/AnimatorController.h"

#include "engine/base/Log.h"
#include "engine/base/format.h"

#include <sstream>

namespace tess {

namespace {

using Test = Conditions::Term::Test;
const std::pair<const char*, Test> comparisons[] = {
    {"above", Test::above}, {"below", Test::below}, {"is", Test::is}, {"not", Test::isNot}};

}

void Conditions::parse(std::string_view text, Links& links) {
    terms.clear();
    std::istringstream words{std::string(text)};
    std::vector<std::string> term;
    auto finish = [&] {
        Term made;
        if (term.size() == 1) {
            made.parameter = term[0];
            // The word also stays as the parameter, so that the term passes the check below and
            // print() can write it back.
            if (term[0] == "end") made.test = Test::end;
        } else if (term.size() == 2 && term[0] == "not") {
            made.parameter = term[1];
            made.test = Test::off;
        } else if (term.size() == 3) {
            made.parameter = term[0];
            // An unknown word leaves the test at on, so "Speed over 2" is refused below.
            for (auto [word, test] : comparisons) {
                if (term[1] == word) made.test = test;
            }
            fieldType<float>().parse(&made.value, term[2], links);
        }
        // The parameter is still empty when the words fit none of the three forms, as with "Speed
        // above", a doubled "and" or an empty text.
        if (made.parameter.empty() || (term.size() == 3 && made.test == Test::on))
            throw std::invalid_argument("\"" + std::string(text) +
                                        "\" is no condition: write \"Speed above 0.2 and not Wall\"");
        terms.push_back(made);
        term.clear();
    };
    for (std::string word; words >> word;) {
        if (word == "and")
            finish();
        else
            term.push_back(word);
    }
    // The last part has no "and" behind it that would finish it.
    finish();
}

std::string Conditions::print(Links&) const {
    std::string text;
    for (const Term& term : terms) {
        if (!text.empty()) text += " and ";
        if (term.test == Test::off) text += "not ";
        text += term.parameter.text();
        // The tests on, off and end aren't in the table, so nothing follows their parameter.
        for (auto [word, test] : comparisons) {
            if (term.test == test) text += std::string(" ") + word + " " + shortest(term.value);
        }
    }
    return text;
}

// The target index isn't a field, because connect() derives it from `to`.
void Transition::describe(Describe<Transition>& transition) {
    transition.field("to", &Transition::to).field("when", &Transition::when).field("blend", &Transition::blend);
}

void MixedClip::describe(Describe<MixedClip>& mixed) { mixed.field("clip", &MixedClip::clip).field("at", &MixedClip::at); }

void AnimatorState::describe(Describe<AnimatorState>& state) {
    state.field("name", &AnimatorState::name)
        .field("clip", &AnimatorState::clip)
        .field("mix", &AnimatorState::mix)
        .field("by", &AnimatorState::by)
        .field("speed", &AnimatorState::speed)
        .field("speedBy", &AnimatorState::speedBy)
        .field("go", &AnimatorState::go);
}

void AnimatorLayer::describe(Describe<AnimatorLayer>& layer) {
    layer.field("name", &AnimatorLayer::name)
        .field("adds", &AnimatorLayer::adds)
        .field("state", &AnimatorLayer::state)
        .field("go", &AnimatorLayer::go);
}

void AnimatorController::describe(Describe<AnimatorController>& controller) {
    controller.field("floats", &AnimatorController::floats)
        .field("ints", &AnimatorController::ints)
        .field("bools", &AnimatorController::bools)
        .field("triggers", &AnimatorController::triggers)
        .field("layer", &AnimatorController::layer);
}

// The first match wins: a name that stands in two lists gets the kind of the list that loaded()
// adds first.
int AnimatorController::indexOf(Name name) const {
    for (size_t i = 0; i < parameters_.size(); ++i) {
        if (parameters_[i].name == name) return static_cast<int>(i);
    }
    return -1;
}

int AnimatorController::find(Name name, Kind kind) const {
    int index = indexOf(name);
    if (index >= 0 && parameters_[static_cast<size_t>(index)].kind == kind) return index;
    if (std::find(warned_.begin(), warned_.end(), std::pair(name, kind)) == warned_.end()) {
        // Indexed by Kind, so the order must stay that of the enum.
        static const char* const kinds[] = {"float", "int", "bool", "trigger"};
        warned_.emplace_back(name, kind);
        logWarning(path() + " has no " + kinds[static_cast<int>(kind)] + " " + name.text());
    }
    return -1;
}

int AnimatorController::require(Name name) const {
    int index = indexOf(name);
    if (index < 0) throw std::invalid_argument("there is no parameter " + name.text());
    return index;
}

// A target is an index into the states of this same layer. If two states share a name, the later
// one becomes the target. The check for a missing state relies on target starting at -1.
void AnimatorController::connect(List<Transition>& transitions, const AnimatorLayer& layer) {
    for (Transition& transition : transitions) {
        for (size_t i = 0; i < layer.state.size(); ++i) {
            if (layer.state[i].name == transition.to) transition.target = static_cast<int>(i);
        }
        if (transition.target < 0)
            throw std::invalid_argument("layer " + layer.name.text() + " has no state " + transition.to.text());
        for (Conditions::Term& term : transition.when.terms) {
            if (term.test != Test::end) term.index = require(term.parameter);
        }
    }
}

void AnimatorController::loaded() {
    parameters_.clear();
    for (auto [names, kind] :
         {std::pair(&floats, Kind::decimal), {&ints, Kind::whole}, {&bools, Kind::flag}, {&triggers, Kind::trigger}}) {
        for (Name name : *names) parameters_.push_back({name, kind});
    }
    // The range is the member; the loop variable hides it only within the body.
    for (AnimatorLayer& layer : layer) {
        if (layer.state.empty()) throw std::invalid_argument("layer " + layer.name.text() + " has no states");
        connect(layer.go, layer);
        for (AnimatorState& state : layer.state) {
            connect(state.go, layer);
            // A mix and its parameters must come together, and byIndex has room for two. With one
            // parameter, byIndex[1] stays -1.
            if (state.by.size() > 2 || state.by.empty() != state.mix.empty())
                throw std::invalid_argument("state " + state.name.text() + " mixes clips by one or two parameters");
            for (size_t i = 0; i < state.by.size(); ++i) state.byIndex[i] = require(state.by[i]);
            if (!state.speedBy.empty()) state.speedIndex = require(state.speedBy);
        }
    }
}

// Each place is compared with every other: the point is projected onto the line between the two,
// and the smallest remaining share counts. With places 0 5 and 0 -4 and the point 0 2, the first
// is left by 27/81 of the way and weighs 2/3, the second by 54/81 and weighs 1/3. Places at the
// same spot skip each other and weigh the same.
std::vector<float> mixWeights(const List<MixedClip>& mix, Vector2 point) {
    std::vector<float> weights;
    float sum = 0;
    for (const MixedClip& one : mix) {
        float weight = 1;
        for (const MixedClip& other : mix) {
            Vector2 way = other.at - one.at;
            float squared = glm::dot(way, way);
            if (squared > 0) weight = std::min(weight, clamp01(1 - glm::dot(point - one.at, way) / squared));
        }
        weights.push_back(weight);
        sum += weight;
    }
    // Three or more places can exceed 1 before this: 0 0, 1 0 and 0 1 weigh 0.5 each at 0.5 0.5,
    // so each ends at 1/3. The nearest place is left by at most half the way to any other, which
    // keeps the sum at 0.5 or more.
    for (float& weight : weights) weight /= sum;
    return weights;
}

}
