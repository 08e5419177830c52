/*
 * Shows the way of a shot as a line from the object's place to the point that SetBulletTrace gets.
 * The bullet trace moves a short streak along this way in each frame, while the laser shows the
 * whole line at once. Both end through a delayed call of Hide, which the next shot cancels first.
 * A trace under a parent is used again, and one without a parent is destroyed.
 */
#include "game/weapons/traces.h"

#include "engine/graphics/LineRenderer.h"
#include "engine/scene/World.h"

namespace tess {

// invoke and cancel refer to Hide by this name, so both have to change together.
void BulletTraceScript::describe(Describe<BulletTraceScript>& trace) {
    trace.field("traceLength", &BulletTraceScript::traceLength)
        .field("speed", &BulletTraceScript::speed)
        .method("SetBulletTrace", &BulletTraceScript::SetBulletTrace)
        .method("Hide", &BulletTraceScript::Hide);
}

// The line has to be known before Hide can switch it off.
void BulletTraceScript::created() {
    _lr = get<LineRenderer>();
    Hide();
}

void BulletTraceScript::SetBulletTrace(Vector3 end) {
    from_ = transform().position();
    startTime = gameTime();
    _dist = glm::distance(from_, end);
    _velPos = normalized(end - from_);
    _lr->setEnabled(_dist > 0);
    // A way of no length has no direction and needs no end.
    if (_dist == 0) return;
    // Sets the points at once, or the line would show those of the last shot until the next frame.
    update();
    // The time until the rear end arrives: 50 metres at a speed of 200 take 0.25 seconds.
    const float lifeTime = _dist / speed;
    cancel("Hide");    // of the last shot
    if (object().parent())
        invoke("Hide", lifeTime);
    else
        destroy(owner(), lifeTime);
}

void BulletTraceScript::update() {
    if (!_lr->isEnabled()) return;
    float head = speed * (gameTime() - startTime);
    // Point 0 is the rear end of the streak and point 1 its tip. Both stop at the target, so the
    // streak shrinks there: on a way of 50 with a length of 10, a rear end at 45 puts the tip at
    // 50 and not at 55.
    _lr->setPoint(0, from_ + _velPos * std::min(head, _dist));
    _lr->setPoint(1, from_ + _velPos * std::min(head + traceLength, _dist));
}

void BulletTraceScript::Hide() { _lr->setEnabled(false); }

void LaserTraceScript::describe(Describe<LaserTraceScript>& trace) {
    trace.field("lifeTime", &LaserTraceScript::lifeTime)
        .method("SetBulletTrace", &LaserTraceScript::SetBulletTrace)
        .method("Hide", &LaserTraceScript::Hide);
}

void LaserTraceScript::SetBulletTrace(Vector3 end) {
    // All lines below get the same two ends, measured from this object and not from their own
    // places.
    for (const Ref<LineRenderer>& line : object().getAllBelow<LineRenderer>(true)) {
        line->setPoint(0, transform().position());
        line->setPoint(1, end);
        line->setEnabled(true);
    }
    // Otherwise the Hide of an earlier shot would cut this one short.
    cancel("Hide");
    invoke("Hide", lifeTime);
}

void LaserTraceScript::Hide() {
    for (const Ref<LineRenderer>& line : object().getAllBelow<LineRenderer>(true)) line->setEnabled(false);
}

// A laser lives only as long as it has a parent, whatever its lifetime.
void LaserTraceScript::update() {
    if (!object().parent()) destroy(object());
}

}
