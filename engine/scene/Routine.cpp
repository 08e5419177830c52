#include "engine/scene/Routine.h"

#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/scene/Object.h"
#include "engine/scene/World.h"

#include <utility>

namespace tess {

void Routine::promise_type::unhandled_exception() {
    if (owner)
        logFailure(*owner, "a routine");
    else
        error = std::current_exception();
}

Routine::promise_type::Suspend Routine::promise_type::await_transform(Wait next) {
    wait = std::move(next);
    waitsSince = frameNumber();
    if (wait.what == Wait::For::gameTime) due = gameTime() + wait.seconds;
    if (wait.what == Wait::For::realTime) due = realTime() + wait.seconds;
    return {wait.what == Wait::For::condition && wait.ready()};
}

Routine::promise_type::Suspend Routine::promise_type::await_transform(Routine other) {
    if (other && !other.promise_->started) {
        if (owner)
            owner->startRoutine(other);
        else
            other.step();
    }
    return await_transform(until([other] { return other.finished(); }));
}

Routine::Routine(promise_type& promise) : promise_(&promise) { ++promise.uses; }

Routine::Routine(const Routine& other) : promise_(other.promise_) {
    if (promise_) ++promise_->uses;
}

Routine::~Routine() {
    if (promise_ && --promise_->uses == 0) handle().destroy();
}

void Routine::stop() {
    if (promise_) promise_->stopped = true;
}

void Routine::step() {
    Routine self = *this;    // the routine may replace the variable that holds it
    if (self.finished() || self.promise_->running) return;
    self.promise_->started = true;
    self.promise_->running = true;
    self.handle().resume();
    self.promise_->running = false;
    if (self.promise_->error) std::rethrow_exception(std::exchange(self.promise_->error, nullptr));
}

Routine Routines::start(Component& owner, Routine routine) {
    if (!routine) return routine;
    if (!owner.owner() || !owner.object().isActive()) {
        logError(owner.path() + ": a routine can't start on an inactive object");
        routine.stop();
        return routine;
    }
    routine.promise_->owner = owner;
    routines_.push_back(routine);    // first, so that what stops the owner's routines stops this one, too
    routine.step();
    return routine;
}

void Routines::stopAll(const Component& owner) {
    Ref<Component> wanted(const_cast<Component*>(&owner));
    for (Routine& routine : routines_) {
        if (routine && routine.promise_->owner == wanted) routine.stop();
    }
}

void Routines::stopAll() {
    for (Routine& routine : routines_) routine.stop();
}

void Routines::run() { run(false); }
void Routines::runFrameEnd() { run(true); }

void Routines::run(bool frameEnd) {
    ++pass_;
    // The end of a routine resumes routines that wait for it. They may stand earlier in the list, so the loop repeats.
    for (bool moved = true; moved;) {
        moved = false;
        for (size_t i = 0, count = routines_.size(); i < count; ++i) {
            Routine routine = routines_[i];
            if (!routine.promise_->owner) routine.stop();    // started by what ended the owner
            if (routine.finished() || routine.running() || !isDue(*routine.promise_, frameEnd)) continue;
            routine.promise_->steppedIn = pass_;
            routine.step();
            moved |= routine.finished();
        }
    }
    std::erase_if(routines_, [](const Routine& routine) { return routine.finished(); });
}

bool Routines::isDue(Routine::promise_type& promise, bool frameEnd) const {
    const Wait& wait = promise.wait;
    if (frameEnd != (wait.what == Wait::For::frameEnd)) return false;
    switch (wait.what) {
    case Wait::For::frameEnd: return promise.steppedIn != pass_;
    case Wait::For::frame: return promise.waitsSince < frameNumber();
    case Wait::For::gameTime: return promise.waitsSince < frameNumber() && promise.due <= gameTime();
    case Wait::For::realTime: return promise.waitsSince < frameNumber() && promise.due <= realTime();
    case Wait::For::condition: try { return wait.ready();
        } catch (...) {
            promise.unhandled_exception();
            promise.stopped = true;
        }
    }
    return false;
}

void acceptResult(Referable& self, Routine routine) { static_cast<Component&>(self).startRoutine(std::move(routine)); }

}
