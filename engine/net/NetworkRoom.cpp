#include "engine/net/NetworkRoom.h"

#include "engine/net/Realtime.h"

namespace tess {

NetworkRoom::NetworkRoom(Realtime& realtime, const wire::Entered& state, NetworkRoom* before)
    : properties(realtime.unpack(state.properties)),
      realtime_(realtime),
      name_(state.room),
      maximum_(state.options.maximum),
      open_(state.options.open),
      visible_(state.options.visible),
      master_(state.master) {
    realtime.player().number_ = state.actor;
    for (const wire::Member& member : state.members) add(member, before);
}

void NetworkRoom::add(const wire::Member& description, NetworkRoom* before) {
    Member member{description.actor, &realtime_.player(), nullptr};
    if (description.actor != realtime_.player().number()) {
        if (before) {
            for (Member& known : before->members_) {
                if (known.number == description.actor) member.own = std::move(known.own);
            }
        }
        if (!member.own) member.own = std::make_unique<NetworkPlayer>();
        member.player = member.own.get();
    }
    NetworkPlayer& player = *member.player;
    player.realtime_ = &realtime_;
    player.number_ = description.actor;
    player.nickname = description.nickname;
    player.userId = description.userId;
    player.properties = realtime_.unpack(description.properties);
    members_.push_back(std::move(member));
}

std::vector<Ref<NetworkPlayer>> NetworkRoom::players() const {
    std::vector<Ref<NetworkPlayer>> players;
    for (const Member& member : members_) players.push_back(member.player);
    return players;
}

Ref<NetworkPlayer> NetworkRoom::player(int number) const {
    for (const Member& member : members_) {
        if (member.number == number) return member.player;
    }
    return {};
}

// Members

void NetworkRoom::on(const wire::PlayerJoined& event) {
    add(event.member);
    realtime_.listeners.tell(&RealtimeListener::playerJoined, *members_.back().player);
}

void NetworkRoom::on(const wire::PlayerLeft& event) {
    auto member = std::find_if(members_.begin(), members_.end(), [&](auto& member) { return member.number == event.actor; });
    if (member == members_.end()) return;
    NetworkPlayer& player = *member->player;
    departed_.push_back(std::move(member->own));
    members_.erase(member);
    bool newMaster = event.master != master_;
    master_ = event.master;
    realtime_.listeners.tell(&RealtimeListener::playerLeft, player);
    if (newMaster) setMaster(event.master);
}

void NetworkRoom::setMaster(int number) {
    master_ = number;
    if (Ref<NetworkPlayer> player = master()) realtime_.listeners.tell(&RealtimeListener::masterSwitched, *player);
}

// Settings and properties

void NetworkRoom::set(wire::RoomSetting what, int value) {
    wire::SetRoom event{realtime_.player().number(), what, static_cast<uint8_t>(value)};
    realtime_.send(event);
    on(event);
}

void NetworkRoom::on(const wire::SetRoom& event) {
    if (event.what == wire::RoomSetting::maximum) maximum_ = event.value;
    if (event.what == wire::RoomSetting::open) open_ = event.value;
    if (event.what == wire::RoomSetting::visible) visible_ = event.value;
}

void NetworkRoom::write(NetworkPlayer* player, Table changes) {
    if (changes.empty()) return;
    int number = player ? player->number() : 0;
    realtime_.send(wire::Write{realtime_.player().number(), number, ++writes_, realtime_.pack(changes)});
    if (!realtime_.offlineMode()) {
        PendingWrite& pending = pending_.emplace_back(PendingWrite{writes_, number, {}});
        for (const auto& [key, value] : changes) pending.keys.push_back(key);
    }
    change(player, changes, realtime_.player());
}

void NetworkRoom::on(const wire::Write& event) {
    Ref<NetworkPlayer> player;
    if (event.player != 0 && !(player = this->player(event.player))) return;
    Table changes = realtime_.unpack(event.properties);
    for (const PendingWrite& pending : pending_) {
        if (pending.player != event.player) continue;
        for (const std::string& key : pending.keys) changes.remove(key);
    }
    if (!changes.empty()) change(player.get(), changes, this->player(event.sender));
}

void NetworkRoom::change(NetworkPlayer* player, const Table& changes, const Ref<NetworkPlayer>& writer) {
    (player ? player->properties : properties).merge(changes);
    if (player)
        realtime_.listeners.tell(&RealtimeListener::playerChanged, *player, changes);
    else
        realtime_.listeners.tell(&RealtimeListener::roomChanged, changes, writer);
}

void NetworkRoom::on(const wire::Written& event) {
    std::erase_if(pending_, [&](const PendingWrite& pending) { return pending.number == event.number; });
}

}
