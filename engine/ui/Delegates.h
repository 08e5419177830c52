#pragma once

#include "engine/scene/Object.h"

#include <functional>
#include <utility>

namespace tess {

// A method that a widget calls, or a function. In files it is written as
//     "#menu.Close"       a method of an object in the same file
//     "Close"             the nearest object upwards that has such a method
//     "#menu.Open(shop)"  with a value
//     "#menu.show"        switches the object on; "#menu.hide" off
class Delegate {
public:
    Delegate() = default;
    Delegate(Component& target, Name method, Value argument = {})
        : target_(target), method_(method), argument_(std::move(argument)), hadTarget_(true) {}
    Delegate(Name method, Value argument = {}) : method_(method), argument_(std::move(argument)) {}
    template<class Function>
        requires std::is_invocable_v<Function>
    Delegate(Function function) : function_(std::move(function)) {}

    bool isValid() const { return function_ || target_ || object_ || (!method_.empty() && !hadTarget_); }
    void run(Component& sender) const;    // also when target or sender are inactive; an exception is logged
    void check(Component& sender) const;

    void parse(std::string_view text, Links& links);
    std::string print(Links& links) const;
    void relink(const Copies& copies);
    friend bool operator==(const Delegate& a, const Delegate& b) {
        return !a.function_ && !b.function_ && a.target_ == b.target_ && a.object_ == b.object_ && a.method_ == b.method_ &&
               a.argument_ == b.argument_;
    }

private:
    Ref<Component> receiver(const Component& sender) const;

    Ref<Component> target_;
    Ref<Object> object_;    // to show or to hide
    Name method_;
    Value argument_;
    std::function<void()> function_;
    bool hadTarget_ = false;
};

// The methods that run when something happens to a widget. In files they are separated by commas.
class Delegates {
public:
    Delegates() = default;
    Delegates(Delegate only) : list_{std::move(only)} {}

    void add(Delegate delegate) { list_.push_back(std::move(delegate)); }
    void addOnce(Delegate delegate);    // unless the same method of the same target is there
    void remove(const Delegate& delegate) { std::erase(list_, delegate); }
    void clear() { list_.clear(); }
    bool isValid() const;
    const std::vector<Delegate>& list() const { return list_; }
    void run(Component& sender) const;      // those that are there now, in their order
    void check(Component& sender) const;    // tells of methods that nobody has, before somebody clicks

    void parse(std::string_view text, Links& links);
    std::string print(Links& links) const;
    void relink(const Copies& copies);

private:
    std::vector<Delegate> list_;
};

// Runs them while `current` names the sender. Events nest, so the former one is put back.
template<class T>
void runAsCurrent(Ref<T>& current, T& sender, const Delegates& delegates) {
    Ref<T> before = std::exchange(current, Ref<T>(sender));
    delegates.run(sender);
    current = before;
}

}
