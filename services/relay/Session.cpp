#include "services/relay/Session.h"

namespace tess::relay {

void Session::pass(ByteView event) {
    if (ended) return;
    if (out_.position() + event.size() > wire::longestToClient) link.send(out_.take());
    if (out_.position() == 0) waiting_.push_back(this);
    out_.write(event);
}

void Session::passStream(const wire::Stream& stream, ByteView event) {
    if (heldRecords_.empty() && link.backlog() < limits::slowLink) return pass(event);
    for (const wire::Record& record : stream.records) heldRecords_[record.view] = {stream.sender, stream.time, record};
    if (out_.position() == 0) waiting_.push_back(this);
}

void Session::flush() {
    if (ended) return;
    if (!heldRecords_.empty() && link.backlog() < limits::slowLink) {
        for (auto& [view, held] : heldRecords_)
            wire::write(out_, wire::Stream{held.sender, held.time, {std::move(held.record)}});
        heldRecords_.clear();
    }
    if (out_.position() > 0) link.send(out_.take());
}

void Session::replace(wire::Reason why) {
    if (ended) return;
    room = nullptr;
    send(wire::Goodbye{why});
    end();
}

void Session::end() {
    if (ended) return;
    flush();
    ended = true;
    link.close();
}

}
