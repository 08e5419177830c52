#include "engine/ui/Tween.h"

#include "engine/ui/Panel.h"
#include "engine/ui/Widget.h"

namespace tess {

void Tween::describe(Describe<Tween>& tween) {
    tween.field("duration", &Tween::duration)
        .field("ease", &Tween::ease)
        .field("repeat", &Tween::repeat)
        .field("onFinished", &Tween::onFinished)
        .method("playForward", &Tween::playForward)
        .method("playBack", &Tween::playBack)
        .method("toBeginning", &Tween::toBeginning);
}

void Tween::play(int direction) {
    direction_ = direction;
    setEnabled(true);
}

void Tween::toBeginning() {
    part_ = 0;
    showNow();
}

void Tween::showNow() { show(ease == Ease::inOut ? part_ * part_ * (3 - 2 * part_) : part_); }

void Tween::update() {
    part_ += duration > 0 ? static_cast<float>(direction_) * frameTime() / duration : static_cast<float>(direction_);
    const bool ends = direction_ > 0 ? part_ >= 1 : part_ <= 0;
    if (ends && repeat == Repeat::loop) part_ -= std::floor(part_);
    if (ends && repeat == Repeat::pingPong) {
        part_ = clamp01(direction_ > 0 ? 2 - part_ : -part_);
        direction_ = -direction_;
    }
    if (ends && repeat == Repeat::once) {
        part_ = clamp01(part_);
        setEnabled(false);
    }
    showNow();
    if (ends && repeat == Repeat::once) onFinished.run(*this);
}

#define TESS_TWEEN(Class)                                                                                                   \
    void Class::describe(Describe<Class>& tween) { tween.field("from", &Class::from).field("to", &Class::to); }

TESS_TWEEN(TweenScale)
TESS_TWEEN(TweenPosition)
TESS_TWEEN(TweenColor)
TESS_TWEEN(TweenAlpha)
TESS_TWEEN(TweenHeight)

Vector3 TweenScale::value() const { return transform().localScale(); }
void TweenScale::setValue(Vector3 value) { transform().setLocalScale(value); }

Vector3 TweenPosition::value() const { return transform().localPosition(); }
void TweenPosition::setValue(Vector3 value) { transform().setLocalPosition(value); }

Color TweenColor::value() const { return get<Widget>()->color(); }
void TweenColor::setValue(Color value) { get<Widget>()->setColor(value); }

float TweenAlpha::value() const { return get<Panel>() ? get<Panel>()->alpha() : get<Widget>()->alpha(); }
void TweenAlpha::setValue(float value) {
    if (Ref<Panel> panel = get<Panel>())
        panel->setAlpha(value);
    else
        get<Widget>()->setAlpha(value);
}

float TweenHeight::value() const { return get<Widget>()->height(); }
void TweenHeight::setValue(float value) { get<Widget>()->setHeight(value); }

}
