#pragma once

#include "engine/base/Bytes.h"

#include <memory>
#include <string>

namespace tess {

// A request on its way, and then its answer. Copies are handles to the same transfer; routines wait for it with
// `co_await transfer`. It goes on without any handle, until release().
class Transfer {
public:
    struct State;
    // Without an answer a request may be sent again; a status of 400 or more is one.
    enum class Failure { none, noAnswer, status };

    Transfer() = default;    // none: only release() may be called
    explicit operator bool() const { return state_ != nullptr; }

    bool finished() const;
    Failure failure() const;
    bool ok() const { return finished() && failure() == Failure::none; }
    const std::string& error() const;    // empty while there is none
    int status() const;                  // 0 without an HTTP answer
    const std::string& address() const;

    const Bytes& data() const;
    std::string text() const { return std::string(ByteView(data()).text()); }
    float progress() const;    // 0 to 1; 0 while the size isn't known
    size_t received() const;

    // Stops it and frees what came, for all handles.
    void release();

    friend bool operator==(const Transfer&, const Transfer&) = default;

private:
    friend class HttpClient;
    explicit Transfer(std::shared_ptr<State> state) : state_(std::move(state)) {}
    State& state() const;
    std::shared_ptr<State> state_;
};

}
