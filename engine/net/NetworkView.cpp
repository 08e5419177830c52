#include "engine/net/NetworkView.h"

#include "engine/net/Realtime.h"

#include <algorithm>

namespace tess {

void NetworkView::describe(Describe<NetworkView>& view) {
    view.field("id", &NetworkView::id)
        .field("mostOfMember", &NetworkView::mostOfMember)
        .field("mostOfRoom", &NetworkView::mostOfRoom)
        .field("canBeGiven", &NetworkView::canBeGiven);
}

Realtime& NetworkView::realtime() const { return realtime_ ? *realtime_ : Realtime::current(); }

Ref<NetworkPlayer> NetworkView::player() const {
    if (owner_) return owner_;
    Ref<NetworkRoom> room = realtime().room();
    if (!room) return {};
    int owner = realtime().objects_.ownerOf(id);
    return owner ? room->player(owner) : room->master();
}

bool NetworkView::isMine() const { return !realtime().room() || player() == realtime().player(); }

float NetworkView::age() const {
    const auto gone = static_cast<uint32_t>(realtime().milliseconds()) - static_cast<uint32_t>(createdAt_);
    return static_cast<float>(std::max(static_cast<int32_t>(gone), 0)) / 1000;
}

bool NetworkView::wasHereFirst() const { return realtime().objects_.isFromBefore(createdAt_); }

void NetworkView::send(Name method, const CallTarget& target, std::span<const Value> arguments) {
    realtime().objects_.call(*this, method, target, arguments);
}

void NetworkView::removeCalls() { realtime().objects_.removeCalls(*this); }

void NetworkView::giveTo(NetworkPlayer& player) { realtime().objects_.transfer(*this, player); }

}
