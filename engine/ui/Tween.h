#pragma once

#include "engine/ui/Delegates.h"
#include "engine/ui/StandIn.h"

namespace tess {

enum class Ease : uint8_t { linear, inOut };
inline EnumNames enumNames(Ease) { return {{"linear", 0}, {"inOut", 1}}; }
enum class Repeat : uint8_t { once, loop, pingPong };
inline EnumNames enumNames(Repeat) { return {{"once", 0}, {"loop", 1}, {"pingPong", 2}}; }

// Changes something of its object from one value to another. It runs while it is enabled, and switches itself off at the end.
class Tween : public Component {
    COMPONENT(Tween, Component)

public:
    float duration = 0.2f;    // seconds
    Ease ease = Ease::inOut;
    Repeat repeat = Repeat::once;
    Delegates onFinished;

    void playForward() { play(1); }
    void playBack() { play(-1); }
    void toBeginning();    // shows the first value, and goes on from there if it runs

protected:
    virtual void show(float part) = 0;    // 0: the first value, 1: the last one
    void update() override;

private:
    void play(int direction);
    void showNow();
    float part_ = 0;
    int direction_ = 1;
};

template<class V>
class TweenOf : public Tween {
public:
    V from{}, to{};
    virtual V value() const = 0;
    virtual void setValue(V value) = 0;
    void setAndStop(V value) {
        setEnabled(false);
        setValue(value);
    }

protected:
    void show(float part) override { setValue(tess::lerp(from, to, part)); }

    // Starts from the object's present state, and replaces a tween that still runs.
    template<class T>
    static T& beginAs(Object& object, float seconds, V to) {
        Ref<T> tween = object.get<T>();
        if (!tween) tween = object.add<T>();
        tween->duration = seconds;
        tween->from = tween->value();
        tween->to = to;
        tween->toBeginning();
        tween->playForward();
        return *tween;
    }
};

#define TESS_TWEEN(Class, V)                                                                                                \
    class Class final : public TweenOf<V> {                                                                                 \
        COMPONENT(Class, Tween)                                                                                             \
                                                                                                                            \
    public:                                                                                                                 \
        static Class& standIn() { return standInOf<Class>(); }                                                              \
        static Class& begin(Object& object, float seconds, V to) { return beginAs<Class>(object, seconds, to); }            \
        V value() const override;                                                                                           \
        void setValue(V value) override;                                                                                    \
    }

TESS_TWEEN(TweenScale, Vector3);
TESS_TWEEN(TweenPosition, Vector3);
TESS_TWEEN(TweenColor, Color);
TESS_TWEEN(TweenAlpha, float);    // of the panel on the object, else of its widget
TESS_TWEEN(TweenHeight, float);

#undef TESS_TWEEN

}
