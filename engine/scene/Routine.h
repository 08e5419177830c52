#pragma once

#include "engine/base/Ref.h"

#include <coroutine>
#include <exception>
#include <functional>
#include <vector>

namespace tess {

class Component;
class Routine;

// The condition that a routine waits for, as `co_await nextFrame()` and the like state it.
struct Wait {
    enum class For { frame, gameTime, realTime, frameEnd, condition };
    For what = For::frame;
    float seconds = 0;
    std::function<bool()> ready;
};

inline Wait nextFrame() { return {}; }
inline Wait seconds(float gameSeconds) { return {Wait::For::gameTime, gameSeconds, {}}; }    // 0: at the next resumption
inline Wait realSeconds(float seconds) { return {Wait::For::realTime, seconds, {}}; }
inline Wait frameEnd() { return {Wait::For::frameEnd, 0, {}}; }    // after drawing
inline Wait until(std::function<bool()> ready) { return {Wait::For::condition, 0, std::move(ready)}; }

// A function that goes on over several frames. It starts when Component::startRoutine() gets it, runs at once up to its
// first wait, and ends with its owner. It takes its parameters by value, because its caller is gone when it goes on.
//
//     Routine DoorScript::close() {
//         co_await seconds(3);
//         angle_ = 0;
//     }
//
// Copies are handles to the same routine. One that nobody started can be driven by hand with step().
class Routine {
public:
    struct promise_type {
        Routine get_return_object() { return Routine(*this); }
        std::suspend_always initial_suspend() noexcept { return {}; }
        std::suspend_always final_suspend() noexcept { return {}; }
        void return_void() {}
        void unhandled_exception();

        struct Suspend {
            bool skip;
            bool await_ready() const noexcept { return skip; }
            void await_suspend(std::coroutine_handle<>) const noexcept {}
            void await_resume() const noexcept {}
        };
        Suspend await_transform(Wait wait);
        // Waits for the end of another routine, also when that one failed. One that was not started yet starts now.
        Suspend await_transform(Routine other);
        // Everything with `bool finished() const`: transfers, requests.
        template<class T>
            requires requires(const T& awaited) {
                { awaited.finished() } -> std::convertible_to<bool>;
            }
        Suspend await_transform(T awaited) {
            return await_transform(until([awaited] { return awaited.finished(); }));
        }

        Wait wait;
        Ref<Component> owner;
        std::exception_ptr error;
        uint64_t waitsSince = 0;    // frame number
        uint64_t steppedIn = 0;     // pass of Routines
        float due = 0;
        int uses = 0;
        bool started = false;
        bool running = false;
        bool stopped = false;
    };

    Routine() = default;
    Routine(const Routine& other);
    Routine(Routine&& other) noexcept : promise_(other.promise_) { other.promise_ = nullptr; }
    Routine& operator=(Routine other) noexcept {
        std::swap(promise_, other.promise_);
        return *this;
    }
    ~Routine();

    explicit operator bool() const { return promise_; }
    bool finished() const { return !promise_ || promise_->stopped || handle().done(); }
    bool running() const { return promise_ && promise_->running; }
    void stop();    // for good; one that is running ends at its next wait
    // Runs to the next wait, whatever it waits for; nothing when it is finished. Exceptions of a routine without an owner
    // come out here.
    void step();
    const Wait& wait() const { return promise_->wait; }

    friend bool operator==(const Routine& a, const Routine& b) { return a.promise_ == b.promise_; }

private:
    friend class Routines;
    explicit Routine(promise_type& promise);
    std::coroutine_handle<promise_type> handle() const {
        return std::coroutine_handle<promise_type>::from_promise(*promise_);
    }
    promise_type* promise_ = nullptr;
};

// The started routines of a world.
class Routines {
public:
    Routine start(Component& owner, Routine routine);
    void stopAll(const Component& owner);
    void stopAll();
    void run();            // those that are due
    void runFrameEnd();    // those that wait for the end of the frame

private:
    void run(bool frameEnd);
    bool isDue(Routine::promise_type& promise, bool frameEnd) const;
    std::vector<Routine> routines_;
    uint64_t pass_ = 0;
};

}
