#include "engine/net/NetworkObjects.h"

#include "engine/base/Log.h"
#include "engine/net/Realtime.h"
#include "engine/net/ViewStream.h"
#include "engine/scene/World.h"

#include <algorithm>

namespace tess {

namespace {

constexpr int roomSlot = 0;

// Times in milliseconds start anew after some weeks.
bool isBefore(int32_t a, int32_t b) { return static_cast<int32_t>(static_cast<uint32_t>(a) - static_cast<uint32_t>(b)) < 0; }

const NetworkView& viewOf(const Template& source) { return *source.root().getBelow<NetworkView>(true); }

std::vector<Streamed*> streamedBeside(const NetworkView& view) {
    std::vector<Streamed*> found;
    for (Component* component : view.object().components()) {
        if (auto* streamed = dynamic_cast<Streamed*>(component)) found.push_back(streamed);
    }
    return found;
}

}

// Which objects there are

void NetworkObjects::enter(const wire::Entered& room) {
    slot_ = room.slot;
    enteredAt_ = heldUntil_ = realtime_.milliseconds();
    lastIds_ = {{roomSlot, room.lastRoomId}, {room.slot, room.lastId}};
    known_.clear();
    answers_.clear();
    for (const wire::Owner& owner : room.owners) known_[owner.view].owner = owner.actor;
}

void NetworkObjects::removeAll() {
    for (const auto& [id, known] : std::exchange(known_, {})) {
        if (!known.view) continue;
        if (known.created)
            tess::destroy(known.view->owner());
        else
            known.view->owner_ = {};
    }
}

Ref<NetworkView> NetworkObjects::find(int id) const {
    auto known = known_.find(id);
    if (known != known_.end() && known->second.view) return known->second.view;
    if (id == 0 || id >= wire::idsPerSlot) return {};
    for (const Ref<NetworkView>& view : world().all<NetworkView>(true)) {
        if (view->id == id) return view;
    }
    return {};
}

bool NetworkObjects::isOfScene(int id) const {
    if (id >= wire::idsPerSlot) return false;
    const std::vector<Ref<NetworkView>> views = world().all<NetworkView>(true);
    return std::ranges::any_of(views, [&](const Ref<NetworkView>& view) { return view->id == id && !view->realtime_; });
}

int NetworkObjects::ownerOf(int id) const {
    auto known = known_.find(id);
    return known == known_.end() ? 0 : known->second.owner;
}

// Creation and removal

Ref<Object> NetworkObjects::create(const std::string& name, Vector3 position, Quaternion rotation, const Value& data,
                                   bool ofRoom) {
    Asset<Template> source = realtime_.room() ? findTemplate(name) : nullptr;
    if (!source) return {};
    if (ofRoom && !realtime_.player().isMaster()) {
        logError("only the master creates objects of the room, not " + name);
        return {};
    }
    if (!mayHave(ofRoom ? 0 : realtime_.player().number(), *source)) {
        logError("there are as many of " + name + " as there may be");
        return {};
    }
    int id = freeId(ofRoom ? roomSlot : slot_);
    left_.erase(id);
    wire::Create creation{
        realtime_.player().number(), realtime_.milliseconds(), static_cast<uint16_t>(id), name, position, rotation,
        realtime_.pack(data)};
    realtime_.send(creation);
    return place(creation, *source, data);
}

Asset<Template> NetworkObjects::findTemplate(const std::string& name) {
    Asset<Template> source;
    try {
        if (realtime_.templates) source = realtime_.templates(name);
    } catch (const std::exception& error) {
        logError("the template " + name + " can't be loaded: " + error.what());
    }
    if (source && source->root().getBelow<NetworkView>(true)) return source;
    complain("there is no networked template " + name);
    return {};
}

int NetworkObjects::freeId(int slot) {
    int& last = lastIds_[slot];
    for (int tries = 1; tries < wire::idsPerSlot; ++tries) {
        last = last % (wire::idsPerSlot - 1) + 1;
        int id = slot * wire::idsPerSlot + last;
        if (!known_.contains(id) && (slot != roomSlot || !find(id))) return id;
    }
    throw std::length_error("there are too many networked objects");
}

Ref<Object> NetworkObjects::place(const wire::Create& creation, const Template& source, const Value& data) {
    auto tree = duplicate(source.root());
    tree->setName(tree->name() + "(copy)");
    tree->transform().setLocalPosition(creation.position);
    tree->transform().setLocalRotation(creation.rotation);
    NetworkView& view = *tree->getBelow<NetworkView>(true);
    view.id = creation.view;
    view.data = data;
    view.realtime_ = &realtime_;
    view.lastRecord_ = view.createdAt_ = creation.time;
    note(creation);
    Known& known = known_[creation.view];
    known.kind = source.root().name();
    known.view = view;
    view.owner_ = realtime_.room()->player(known.owner);
    return world().place(std::move(tree));
}

void NetworkObjects::note(const wire::Create& creation) {
    lastIds_[creation.view / wire::idsPerSlot] = creation.view % wire::idsPerSlot;
    Known& known = known_[creation.view];
    if (!known.owner && creation.view >= wire::idsPerSlot) known.owner = creation.sender;
    known.created = true;
}

bool NetworkObjects::isFromBefore(int time) const { return isBefore(time, enteredAt_); }
void NetworkObjects::hold() { heldUntil_ = realtime_.milliseconds(); }

// The creator's client tells the time, and the age of an object depends on it. Old objects arrive only when this client has
// just entered the room, or loaded its map. Those that were in the room first arrive right behind the answer to its entry.
void NetworkObjects::on(const wire::Create& told) {
    constexpr int longestDelay = 10'000, longestEntry = 3'000;    // milliseconds
    if (isOfScene(told.view)) return complain("object " + std::to_string(told.view) + " of the scene can't be replaced");
    if (told.sender == realtime_.player().number() && left_.contains(told.view)) {
        known_.erase(told.view);
        return realtime_.send(wire::Destroy{told.sender, told.view});
    }
    wire::Create creation = told;
    // This client may have created an object of the room just after it lost the master role. The new master's object replaces it.
    if (const auto known = known_.find(told.view); known != known_.end() && known->second.view) {
        on(wire::Destroy{told.sender, told.view});
        note(told);
    }
    const int now = realtime_.milliseconds();
    const bool hasJustEntered = isBefore(now - longestDelay, heldUntil_);
    if (isBefore(now, creation.time)) creation.time = now;
    if (!hasJustEntered && isBefore(creation.time, now - longestDelay)) creation.time = now;
    const int arrived = now - static_cast<int>((steadyTime() - realtime_.arrivedAt_) * 1000);
    if (isFromBefore(creation.time) && isBefore(enteredAt_ + longestEntry, arrived)) creation.time = enteredAt_;
    Value data = realtime_.unpack(creation.data);
    Asset<Template> source = findTemplate(creation.name);
    if (!source) return;
    const int owner = ownerOf(creation.view);
    const bool wasGiven = owner && owner != creation.sender;
    if (mayCreate(creation.sender, owner, *source) && (!wasGiven || viewOf(*source).canBeGiven)) {
        place(creation, *source, data);
        return;
    }
    complain("player " + std::to_string(creation.sender) + " has no right to create " + creation.name);
    if (realtime_.player().isMaster()) removeRefused();
}

// Rights

// An offline player has every right, since he can harm nobody.
bool NetworkObjects::mayHave(int owner, const Template& source) const {
    if (realtime_.offlineMode()) return true;
    const auto isAlike = [&](const auto& entry) {
        return entry.second.owner == owner && entry.second.kind == source.root().name();
    };
    return std::ranges::count_if(known_, isAlike) < (owner ? viewOf(source).mostOfMember : viewOf(source).mostOfRoom);
}

// A removed object stays in the world until the end of the frame. So hundreds of avatars that come and go within one frame would hold
// it up, although there is only one at a time.
bool NetworkObjects::mayCreate(int sender, int owner, const Template& source) {
    if (!mayHave(owner, source)) return false;
    constexpr double atOnce = 10;    // times as many as there may be
    const int most = owner ? viewOf(source).mostOfMember : viewOf(source).mostOfRoom;
    auto& creations = answers_[sender].creations;
    return creations.try_emplace(source.root().name(), most, atOnce * most).first->second.take(1, steadyTime());
}

// An object of a scene that isn't loaded here can't be judged.
bool NetworkObjects::canBeGiven(const Known& known) {
    return known.view ? known.view->canBeGiven : !known.created || !known.kind.empty();
}

// A member who is given an object that he may not have destroys it for everybody. An object of the room goes back there.
void NetworkObjects::refuse(const wire::Transfer& gift) {
    complain("player " + std::to_string(gift.sender) + " has no right to give away object " + std::to_string(gift.view));
    if (gift.to != realtime_.player().number() || !answers_[gift.sender].allowance.take(1, steadyTime())) return;
    if (gift.view < wire::idsPerSlot) return realtime_.send(wire::Transfer{gift.to, gift.view, 0});
    on(wire::Destroy{gift.to, gift.view});
    realtime_.send(wire::Destroy{gift.to, gift.view});
}

// The room has only so many ids for its objects. So the next master removes those that a former one had no right to create.
void NetworkObjects::removeRefused() {
    for (auto next = known_.begin(); next != known_.end();) {
        const auto current = next++;
        const auto& [id, known] = *current;
        if (id >= wire::idsPerSlot || !known.created || !known.kind.empty()) continue;
        realtime_.send(wire::Destroy{realtime_.player().number(), static_cast<uint16_t>(id)});
        known_.erase(current);
    }
}

void NetworkObjects::complain(const std::string& text) {
    if (complaints_.take(1, steadyTime())) logWarning(text);
}

void NetworkObjects::destroy(Object& object) {
    Ref<NetworkView> view = object.getBelow<NetworkView>(true);
    if (!view || !view->isMine()) {
        logError(object.path() + " is run by somebody else, or by nobody");
        return;
    }
    tess::destroy(object);
    if (!known_.erase(view->id)) return;
    realtime_.send(wire::Destroy{realtime_.player().number(), static_cast<uint16_t>(view->id)});
}

void NetworkObjects::on(const wire::Destroy& event) {
    auto known = known_.find(event.view);
    if (known == known_.end() || isOfScene(event.view)) return;
    if (known->second.view) tess::destroy(known->second.view->owner());
    known_.erase(known);
}

void NetworkObjects::destroyOwn() {
    const std::map<int, Known> all = known_;
    const bool isMaster = realtime_.player().isMaster();
    for (const auto& [id, known] : all) {
        const bool isOfRoom = id < wire::idsPerSlot;
        if (known.owner != realtime_.player().number() && !(isOfRoom && isMaster && known.owner == 0)) continue;
        if (isOfRoom && !known.created) {
            if (known.owner) give(id, 0);
        } else {
            if (known.view) tess::destroy(known.view->owner());
            known_.erase(id);
            if (!isOfRoom) left_.insert(id);
            realtime_.send(wire::Destroy{realtime_.player().number(), static_cast<uint16_t>(id)});
        }
    }
}

void NetworkObjects::removeOf(int actor) {
    for (auto next = known_.begin(); next != known_.end();) {
        auto current = next++;
        auto& [id, known] = *current;
        if (known.owner != actor) continue;
        if (known.ownerBefore) {    // he left before it was his
            setOwner(known, *std::exchange(known.ownerBefore, {}));
        } else if (id < wire::idsPerSlot) {
            setOwner(known, 0);
        } else {
            if (known.view) tess::destroy(known.view->owner());
            known_.erase(current);
        }
    }
}

void NetworkObjects::transfer(NetworkView& view, NetworkPlayer& to) {
    if (view.isMine() && view.canBeGiven)
        give(view.id, to.number());
    else
        logError(view.path() + (view.isMine() ? " can't be given away" : " is run by somebody else"));
}

void NetworkObjects::give(int id, int to) {
    int before = ownerOf(id);
    if (to == before) return;
    realtime_.send(wire::Transfer{realtime_.player().number(), static_cast<uint16_t>(id), to});
    Known& known = known_[id];
    if (!known.view) known.view = find(id);
    if (!realtime_.offlineMode()) known.ownerBefore = before;
    setOwner(known, to);
}

void NetworkObjects::on(const wire::Transfer& event) {
    bool isConfirmed = event.sender == realtime_.player().number();
    if (isConfirmed && ownerOf(event.view) != event.to) return;
    Known& known = known_[event.view];
    if (!known.view) known.view = find(event.view);
    known.ownerBefore = {};
    const bool isGift = event.sender && !isConfirmed && event.to;
    if (isGift && !canBeGiven(known)) return refuse(event);
    setOwner(known, event.to);
}

void NetworkObjects::setOwner(Known& known, int owner) {
    known.owner = owner;
    if (known.view) known.view->owner_ = realtime_.room()->player(owner);
}

// Calls

void NetworkObjects::call(NetworkView& view, Name method, const CallTarget& target, std::span<const Value> arguments) {
    if (arguments.size() > wire::mostArguments) throw WrongKind(method.text() + " has too many arguments for a remote call");
    NetworkPlayer& self = realtime_.player();
    wire::Call call{self.number(), realtime_.milliseconds(),          wire::Target::all, 0, static_cast<uint16_t>(view.id),
                    method.text(), writeValues(arguments, &realtime_)};
    bool here = true, elsewhere = true;
    if (target.isPlayer) {
        call.target = wire::Target::player;
        call.player = target.player ? target.player->number() : 0;
        here = target.player == self;
        elsewhere = !here && call.player;
    } else {
        switch (target.to) {
        case To::all: break;
        case To::allBuffered: call.target = wire::Target::allBuffered; break;
        case To::others:
            call.target = wire::Target::others;
            here = false;
            break;
        case To::master:
            call.target = wire::Target::master;
            here = self.isMaster();
            elsewhere = !here;
            break;
        case To::allInOrder:
            call.target = wire::Target::allInOrder;
            here = realtime_.offlineMode() || !realtime_.room();
            elsewhere = !here;
        }
    }
    // Send before delivering locally, so that calls made by local receivers arrive after this one.
    if (elsewhere) realtime_.send(call);
    if (here) deliver(view, method, arguments, {self, call.time, view});
}

void NetworkObjects::on(const wire::Call& call) {
    Ref<NetworkView> view = find(call.view);
    double now = steadyTime();
    if (!view || now < answers_[call.sender].deafUntil) return;
    std::vector<Value> arguments = readValues(call.arguments, &realtime_);
    size_t before = realtime_.queued_;
    const bool isForAll = call.target != wire::Target::player && call.target != wire::Target::master;
    deliver(*view, Name::find(call.method), arguments, {realtime_.room()->player(call.sender), call.time, view, isForAll});
    Answers& answers = answers_[call.sender];    // a receiver that has entered another room has emptied this table
    if (answers.allowance.take(static_cast<double>(realtime_.queued_ - before), now)) return;
    answers.deafUntil = now + 1;
    logWarning("player " + std::to_string(call.sender) + " asks for too much and isn't heard for a second");
}

// A sender who has left is nobody's owner and no master any more.
bool NetworkObjects::mayCall(From from, const CallInfo& info) {
    if (from == From::anyone) return true;
    if (!info.sender) return false;
    const bool isOwner = info.sender == info.view->player() || (info.sender->isLocal() && info.view->isMine());
    if (isOwner && from != From::master) return true;
    if (from == From::owner || !info.sender->isMaster()) return false;
    const auto known = known_.find(info.view->id);
    return from == From::master || known == known_.end() || known->second.orders.take(1, steadyTime());
}

void NetworkObjects::deliver(NetworkView& view, Name method, std::span<const Value> arguments, const CallInfo& info) {
    const auto& components = view.object().components();
    std::vector<Ref<Component>> receivers(components.begin(), components.end());
    bool taken = false, refused = false;
    for (const Ref<Component>& receiver : receivers) {
        const Method* remote = receiver ? receiver->type().remote(method) : nullptr;
        if (!remote || !remote->takes(arguments)) continue;
        if ((remote->isForAll && !info.isForAll) || !mayCall(remote->from, info)) {
            refused = true;
            continue;
        }
        taken = true;
        Component& component = *receiver;    // outlives the call, even if the handle is empty by then
        try {
            remote->call(component, arguments, info);
        } catch (...) {
            if (complaints_.take(1, steadyTime())) logFailure(component, method);
        }
    }
    if (taken || !complaints_.take(1, steadyTime())) return;
    if (refused) {
        const std::string sender = info.sender ? std::to_string(info.sender->number()) : "who has left";
        logWarning(view.path() + ": player " + sender + " has no right to the remote call " + method.text());
        return;
    }
    std::string given = Value(std::vector<Value>(arguments.begin(), arguments.end())).toText();
    logWarning(view.path() + ": nobody takes the remote call " + method.text() + " with " + given);
}

void NetworkObjects::removeCalls(const NetworkView& view) {
    realtime_.send(wire::RemoveCalls{realtime_.player().number(), static_cast<uint16_t>(view.id)});
}

// Streams

void NetworkObjects::writeStreams() {
    wire::Stream message{realtime_.player().number(), realtime_.milliseconds(), {}};
    for (const Ref<NetworkView>& view : world().all<NetworkView>(true)) {
        if (view->id == 0 || &view->realtime() != &realtime_ || !view->isMine()) continue;
        const std::vector<Streamed*> parts = streamedBeside(*view);
        if (parts.empty()) continue;
        guarded(*view, "stream", [&] {
            ViewStream stream;
            for (Streamed* part : parts) part->stream(stream, {realtime_.player(), message.time, view});
            message.records.push_back({static_cast<uint16_t>(view->id), writeValues(stream.values(), &realtime_)});
        });
    }
    if (!message.records.empty()) realtime_.send(message);
}

void NetworkObjects::on(const wire::Stream& stream) {
    for (const wire::Record& record : stream.records) {
        Ref<NetworkView> view = find(record.view);
        Ref<NetworkPlayer> sender = realtime_.room()->player(stream.sender);
        // Records that are late, or older than the object's last change of owner, are dropped.
        if (!view || view->player() != sender) continue;
        if (view->lastRecord_ && isBefore(stream.time, *view->lastRecord_)) continue;
        view->lastRecord_ = stream.time;
        const std::vector<Streamed*> parts = streamedBeside(*view);
        if (parts.empty()) continue;
        std::vector<Value> values = readValues(record.values, &realtime_);
        guarded(*view, "stream", [&] {
            ViewStream reader(std::move(values));
            for (Streamed* part : parts) part->stream(reader, {sender, stream.time, view});
        });
    }
}

}
