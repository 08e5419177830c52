#pragma once

#include "engine/scene/Component.h"

#include <functional>

namespace tess {

// A component's handler for an answer of the server. The handler isn't called when the component no longer exists:
//
//     Tess::SS->Request(requests::tellBest(mode), {*this, &Top10Tab::onTopDone});
//     Tess::GPS->SellCard(card, count, {*this, [this](bool done, const CardProgress&) { redraw(); }});
template<class... Values>
class Reply {
public:
    Reply() = default;    // the answer has no handler
    template<class Asker, class Call>
        requires std::is_invocable_v<Call, Values...>
    Reply(Asker& asker, Call call) : asker_(asker), call_(std::move(call)) {}
    template<class Asker, class Class, class... Taken>
    Reply(Asker& asker, void (Class::*method)(Taken...))
        : asker_(asker), call_([&asker, method](Values... values) { (asker.*method)(values...); }) {}

    void operator()(Values... values) const {
        if (asker_) call_(values...);
    }

private:
    Ref<Component> asker_;
    std::function<void(Values...)> call_;
};

using ServerReply = Reply<const std::string&>;

}
