#pragma once

#include "engine/net/CallInfo.h"

#include <vector>

namespace tess {

// A record of a networked object: its owner writes values, the copies read them in the same order and with the same
// types. A reader may leave the rest unread.
class ViewStream {
public:
    ViewStream() = default;    // to be written
    explicit ViewStream(std::vector<Value> values) : values_(std::move(values)), writing_(false) {}

    bool isWriting() const { return writing_; }
    void write(Value value) { values_.push_back(std::move(value)); }
    bool atEnd() const { return next_ == values_.size(); }
    template<class T>
    T read() {
        if (atEnd()) throw WrongKind("a stream record is shorter than its reader expects");
        return values_[next_++].as<T>();
    }

    const std::vector<Value>& values() const { return values_; }

private:
    std::vector<Value> values_;
    size_t next_ = 0;
    bool writing_ = true;
};

// A component beside a NetworkView that keeps its copies up to date. Where there are several, they share a record, in the order in
// which they stand there; only the last one may leave something unread.
class Streamed {
public:
    virtual ~Streamed() = default;
    // Four times a second, on inactive objects too.
    virtual void stream(ViewStream& stream, const CallInfo& info) = 0;
};

}
