#include "services/relay/Room.h"

#include "engine/base/Random.h"
#include "engine/wire/values.h"

#include <algorithm>
#include <charconv>
#include <limits>

namespace tess::relay {

namespace {

void check(bool holds, const char* broken) {
    if (!holds) throw BrokenRule(broken);
}

int slotOf(uint16_t view) { return view / wire::idsPerSlot; }

}

Room::Room(const Session& maker, const wire::Enter& request, Attendance& attendance)
    : version(maker.version),
      name(request.room),
      address(maker.address),
      attendance_(attendance),
      options_(request.options),
      password_(request.password) {
    check(!name.empty() && name.size() <= limits::name, "a room name of a wrong length");
    check(password_.size() <= limits::name, "a password that is too long");
    check(request.purpose.size() <= limits::name, "a purpose that is too long");
    check(options_.maximum <= wire::mostMembers, "a room for too many");
    check(options_.lobbyKeys.size() <= limits::lobbyKeys, "too many room properties in the lobby");
    check(std::ranges::all_of(options_.lobbyKeys, [](const auto& key) { return key.size() <= limits::lobbyProperty; }),
          "a property with a name that is too long for the lobby");
    if (options_.maximum == 0) options_.maximum = wire::mostMembers;
    places_ = options_.maximum;
    options_.placeKeptFor = std::clamp(options_.placeKeptFor, 0, limits::placeKeptFor);
    writeRoom(maker.userId, request.properties);
    properties_.merge({{diceKey, writeValues({{Value(randomInt(0, std::numeric_limits<int>::max()))}})}}, maker.userId);
    for (const wire::Property& lock : properties_.only({lockKey}))
        isLocked_ = !readWholeValue(lock.value).as<std::string>("").empty();
    purpose_ = request.purpose;
}

// Members

void Room::exclude(const std::string& userId) {
    if (std::ranges::any_of(members_, [&](const auto& member) { return member.second.userId == userId; }))
        excluded_.insert(userId);
}

void Room::giveUpPlace(const std::string& userId, wire::Reason why) {
    const auto member = std::ranges::find_if(members_, [&](const auto& member) { return member.second.userId == userId; });
    if (member == members_.end()) return;
    if (Session* session = member->second.session) session->replace(why);
    remove(member->first);
}

std::optional<wire::Reason> Room::enter(Session& session, const wire::Enter& request, bool created) {
    if (excluded_.contains(session.userId)) return wire::Reason::kicked;
    if (request.how == wire::How::rejoin) {
        auto place = members_.find(request.actor);
        if (place == members_.end() || place->second.userId != session.userId) return wire::Reason::placeIsGone;
        // The relay may not have noticed yet that the old connection is silent.
        if (Session* old = place->second.session) old->replace(wire::Reason::newConnection);
        admit(session, request.actor, created);
        return {};
    }

    auto same = std::find_if(members_.begin(), members_.end(),
                             [&](const auto& member) { return member.second.userId == session.userId; });
    bool hasOldPlace = same != members_.end();
    if (hasOldPlace && same->second.session) return wire::Reason::isThereAlready;
    if (!options_.open) return wire::Reason::roomClosed;
    if (!password_.empty()) {
        if (!wrongPasswords_.take(session.userId, session.heardAt)) return wire::Reason::tooManyPasswords;
        if (request.password != password_) return wire::Reason::wrongPassword;
        wrongPasswords_.refill(session.userId);
    }
    if (members_.size() - hasOldPlace >= options_.maximum) return wire::Reason::roomFull;

    Member member;
    member.userId = session.userId;
    member.account = session.account;
    member.nickname = session.nickname;
    member.properties.merge(request.own, session.userId);
    if (hasOldPlace) remove(same->first);
    member.slot = freeSlot();
    int32_t actor = ++lastActor_;
    members_.emplace(actor, std::move(member));
    attendance_.enter(number_, name, session.account);
    tellOthers(actor, wire::PlayerJoined{describe(actor)});
    admit(session, actor, created);
    return {};
}

int Room::freeSlot() const {
    for (int slot = 1; slot <= wire::mostMembers; ++slot) {
        if (std::none_of(members_.begin(), members_.end(), [&](auto& member) { return member.second.slot == slot; }))
            return slot;
    }
    throw std::logic_error("a room has more members than slots");
}

void Room::admit(Session& session, int32_t actor, bool created) {
    Member& member = members_.at(actor);
    member.session = &session;
    session.room = this;
    session.actor = actor;
    listChanged_ = true;
    if (!members_.contains(master_) || !members_.at(master_).session) {
        master_ = lowestActive();
        tellOthers(actor, wire::MasterSwitched{master_});
    }

    wire::Entered answer{created,
                         name,
                         options_,
                         properties_.all(),
                         actor,
                         static_cast<uint8_t>(member.slot),
                         lastIds_[member.slot],
                         lastIds_[0],
                         master_,
                         {},
                         {}};
    for (const auto& [number, _] : members_) answer.members.push_back(describe(number));
    for (const auto& [id, view] : views_) {
        if (view.owner != view.firstOwner) answer.owners.push_back({id, view.owner});
    }
    session.send(answer);
    for (const KeptEvent& kept : kept_) session.pass(kept.event);
}

wire::Member Room::describe(int32_t actor) const {
    const Member& member = members_.at(actor);
    return {actor, member.userId, member.nickname, member.properties.all()};
}

int32_t Room::lowestActive() const {
    for (const auto& [actor, member] : members_) {
        if (member.session) return actor;
    }
    return 0;
}

size_t Room::countActive(bool Member::* word) const {
    return std::ranges::count_if(
        members_, [word](const auto& entry) { return entry.second.session && (!word || entry.second.*word); });
}

void Room::lose(Session& session, double now) {
    session.room = nullptr;
    if (options_.placeKeptFor == 0) return remove(session.actor);
    Member& member = members_.at(session.actor);
    member.session = nullptr;
    member.keptUntil = now + options_.placeKeptFor / 1000.0;
    listChanged_ = true;
    if (master_ == session.actor) {
        master_ = lowestActive();
        tellOthers(session.actor, wire::MasterSwitched{master_});
    }
    showAgain();
}

void Room::leave(Session& session) {
    session.room = nullptr;
    remove(session.actor);
}

void Room::remove(int32_t actor) {
    forgetObjectsOf(actor);
    forgetCalls(members_.at(actor), 0);
    attendance_.leave(number_, members_.at(actor).account);
    members_.erase(actor);
    listChanged_ = true;
    if (master_ == actor) master_ = lowestActive();
    tellOthers(actor, wire::PlayerLeft{actor, master_});
    showAgain();
}

void Room::removeAbsent(double now) {
    for (auto next = members_.begin(); next != members_.end();) {
        const auto& [actor, member] = *next++;
        if (!member.session && member.keptUntil <= now) remove(actor);
    }
}

int32_t Room::lowestWithObjects() const {
    int32_t lowest = 0;
    for (const auto& [_, view] : views_) {
        const auto member = members_.find(view.creation ? view.firstOwner : 0);
        const bool isActive = member != members_.end() && member->second.session;
        if (isActive && (!lowest || member->first < lowest)) lowest = member->first;
    }
    return lowest;
}

// The others wait for what only the master does. A master without any object still loads the battle, or never will. In a lobby
// no game has objects.
void Room::replaceIdleMaster(double now) {
    const bool hasObjects = std::ranges::any_of(
        views_, [&](const auto& entry) { return entry.second.creation && entry.second.firstOwner == master_; });
    const int32_t next = hasObjects || isLobby_ ? 0 : lowestWithObjects();
    if (!next) return idleSince_.reset();
    if (!idleSince_) idleSince_ = now;
    if (now - *idleSince_ < limits::idleMaster) return;
    setMaster(next);
}

void Room::setMaster(int32_t actor) {
    idleSince_.reset();
    for (auto& [_, member] : members_) member.waitsForMaster = false;
    if (const auto last = members_.find(master_); last != members_.end()) last->second.wasMaster = true;
    master_ = actor;
    tellOthers(0, wire::MasterSwitched{master_});
}

// A battle can stand still although its master has objects, for example when he begins no round. Only the members can tell.
void Room::hearWaiting(int32_t actor, bool waits) {
    members_.at(actor).waitsForMaster = waits && actor != master_ && !isLobby_;
    size_t active = 0, waiting = 0;
    int32_t next = 0;
    for (const auto& [number, member] : members_) {
        if (!member.session) continue;
        ++active;
        if (!member.waitsForMaster) continue;
        ++waiting;
        if (!next) next = number;
    }
    if (2 * waiting > active) setMaster(next);
}

// The lobby's view

bool Room::isListed() const { return options_.visible && options_.open && lowestActive(); }

wire::RoomEntry Room::entry() const {
    return {name, static_cast<uint8_t>(members_.size()), options_.maximum, properties_.only(options_.lobbyKeys)};
}

std::vector<std::string> Room::users() const {
    std::vector<std::string> users;
    for (const auto& [_, member] : members_) users.push_back(member.userId);
    return users;
}

void Room::findUsers(const std::vector<std::string>& userIds, std::vector<wire::FriendEntry>& found) const {
    for (const auto& [_, member] : members_) {
        bool isSought = std::binary_search(userIds.begin(), userIds.end(), member.userId);
        if (isSought && member.session) found.push_back({member.userId, name});
    }
}

// Events

void Room::receive(Session& session, wire::Kind kind, Incoming& message) {
    auto read = [&]<class Event>(Event event) {
        event = message.read<Event>();
        check(event.sender == session.actor, "an event in another member's name");
        return event;
    };
    switch (kind) {
    case wire::Kind::setRoom: return set(read(wire::SetRoom()), message.packed());
    case wire::Kind::write: return write(session, read(wire::Write()), message.packed());
    case wire::Kind::call: return call(read(wire::Call()), message.packed());
    case wire::Kind::removeCalls: return removeCalls(read(wire::RemoveCalls()));
    case wire::Kind::create: return create(session, read(wire::Create()), message.packed());
    case wire::Kind::destroy: return destroy(read(wire::Destroy()), message.packed());
    case wire::Kind::transfer: return transfer(read(wire::Transfer()), message.packed());
    case wire::Kind::stream: return stream(read(wire::Stream()), message.packed());
    default: throw BrokenRule("a message that has no place in a room");
    }
}

void Room::set(const wire::SetRoom& setting, ByteView event) {
    if (setting.what == wire::RoomSetting::waiting) return hearWaiting(setting.sender, setting.value);
    uint8_t now = 0;
    switch (setting.what) {
    case wire::RoomSetting::maximum:
        check(setting.value > 0 && setting.value <= wire::mostMembers, "a room for too many");
        now = options_.maximum;
        break;
    case wire::RoomSetting::open: now = options_.open; break;
    case wire::RoomSetting::visible: now = options_.visible; break;
    default: throw BrokenRule("an unknown setting of a room");
    }
    if (!maySet(setting)) {    // the sender has changed it for himself already
        ByteWriter back;
        wire::write(back, wire::SetRoom{master_, setting.what, now});
        return passTo(members_.at(setting.sender), back.data());
    }
    if (setting.what == wire::RoomSetting::maximum) options_.maximum = setting.value;
    if (setting.what == wire::RoomSetting::open) options_.open = setting.value;
    if (setting.what == wire::RoomSetting::visible) {
        // When the battle is over, all hide the room, the master perhaps first.
        const bool isMastersWord = setting.sender == master_ || (!options_.visible && !isHiddenByMembers_);
        isHiddenByMembers_ = !setting.value && !isMastersWord;
        options_.visible = setting.value;
    }
    listChanged_ = true;
    passToOthers(0, event);
}

// The settings are the master's. Each member hides a room whose battle has ended, and the word of most of them counts as well:
// the master may be silent then. Half of the members can keep the room open, so one of two can do so against his master.
bool Room::maySet(const wire::SetRoom& setting) {
    using wire::RoomSetting;
    const bool shuts = setting.what == RoomSetting::maximum ? setting.value < options_.maximum : !setting.value;
    const bool isMaster = setting.sender == master_;
    Member& sender = members_.at(setting.sender);
    if (setting.what == RoomSetting::visible) sender.hidesRoom = shuts;
    sender.keepsOpen = !shuts && !isMaster;
    const bool isKeptOpen = 2 * countActive(&Member::keepsOpen) >= countActive();
    if (isMaster) return !shuts || !isKeptOpen;
    if (shuts) return setting.what == RoomSetting::visible && isHiddenByMost();
    return isKeptOpen && (setting.what != RoomSetting::maximum || setting.value <= places_);
}

bool Room::isHiddenByMost() const { return !isLobby_ && 2 * countActive(&Member::hidesRoom) > countActive(); }

// Accounts without a game could hide a room and go on to the next one, so their word ends with their stay.
void Room::showAgain() {
    if (!isHiddenByMembers_ || isHiddenByMost()) return;
    isHiddenByMembers_ = false;
    options_.visible = true;
    listChanged_ = true;
    tellOthers(0, wire::SetRoom{master_, wire::RoomSetting::visible, true});
}

// The state of a battle and what the lobby shows of it are the master's. Other members tell of the objects that they run: such a
// key ends with "@" and the object's id.
bool Room::mayWrite(int32_t actor, const std::string& key) const {
    if (key == diceKey || (key == lockKey && !isLocked_)) return false;
    if (actor == master_) return true;
    uint16_t view = 0;
    const char* end = key.data() + key.size();
    const size_t at = key.rfind('@');
    if (at == std::string::npos || std::from_chars(key.data() + at + 1, end, view).ptr != end) return false;
    return views_.contains(view) && acts(actor, view);
}

void Room::writeRoom(const std::string& userId, const wire::Properties& changes) {
    bool inLobby = false;
    for (const auto& [key, value] : changes) {
        if (std::ranges::find(options_.lobbyKeys, key) == options_.lobbyKeys.end()) continue;
        check(value.size() <= limits::lobbyProperty, "a property that is too long for the lobby");
        inLobby = true;
    }
    properties_.merge(changes, userId);
    isLobby_ = isLobby_ && !properties_.contains(mapKey);
    if (!inLobby) return;
    listChanged_ = true;
    purpose_.clear();
}

void Room::write(Session& session, const wire::Write& change, ByteView event) {
    check(change.player == 0 || change.player == change.sender, "a write to another player's properties");
    const bool isOwn = change.player != 0;
    wire::Write allowed{change.sender, change.player, change.number, {}}, refused{master_, change.player, 0, {}};
    for (const wire::Property& property : change.properties) {
        const bool isAllowed = isOwn ? property.key != nameKey : mayWrite(change.sender, property.key);
        (isAllowed ? allowed : refused).properties.push_back(property);
    }
    PackedTable& table = isOwn ? members_.at(change.sender).properties : properties_;
    isOwn ? table.merge(allowed.properties, session.userId) : writeRoom(session.userId, allowed.properties);
    session.send(wire::Written{change.number});
    if (refused.properties.empty()) return passToOthers(change.sender, event);
    // The writer has changed his own table already. He may have been the master a moment ago, so he only gets the values back.
    for (auto& [key, value] : refused.properties) {
        wire::Properties now = table.only({key});
        value = now.empty() ? writeValues({{Value()}}) : now.front().value;
    }
    session.send(refused);
    if (!allowed.properties.empty()) tellOthers(change.sender, allowed);
}

void Room::call(const wire::Call& call, ByteView event) {
    check(call.method.size() <= limits::name, "a method name that is too long");
    check(readValues(call.arguments).size() <= wire::mostArguments, "a call with too many arguments");
    switch (call.target) {
    case wire::Target::allBuffered:
        members_.at(call.sender).keptCalls.emplace(call.view, keep(call.sender, event));
        [[fallthrough]];
    case wire::Target::all:
    case wire::Target::others: return passToOthers(call.sender, event);
    case wire::Target::allInOrder: return passToOthers(0, event);
    case wire::Target::master:
    case wire::Target::player: {
        auto receiver = members_.find(call.target == wire::Target::master ? master_ : call.player);
        if (receiver != members_.end()) passTo(receiver->second, event);
        return;
    }
    }
    throw BrokenRule("a call to an unknown target");
}

void Room::removeCalls(const wire::RemoveCalls& request) {
    if (!acts(request.sender, request.view)) return forgetCalls(members_.at(request.sender), request.view);
    for (auto& [_, member] : members_) forgetCalls(member, request.view);
}

void Room::create(Session& session, const wire::Create& creation, ByteView event) {
    int slot = slotOf(creation.view);
    const Member& creator = members_.at(creation.sender);
    // A former master may not know yet that he has lost the role. He removes his object again, unless the new master's object has
    // replaced it.
    if (slot == 0 && creation.sender != master_ && creator.wasMaster) {
        if (!views_.contains(creation.view)) session.send(wire::Destroy{master_, creation.view});
        return;
    }
    check(slot == creator.slot || (slot == 0 && creation.sender == master_), "an object with an id of another member");
    check(creation.view % wire::idsPerSlot != 0 && !views_.contains(creation.view), "an object with an id in use");
    check(creation.name.size() <= limits::name, "a template name that is too long");
    readWholeValue(creation.data);
    int32_t owner = slot == 0 ? 0 : creation.sender;
    if (countObjects(slot, owner) >= limits::objects) return;    // the others never hear of it
    views_[creation.view] = {owner, owner, keep(creation.sender, event)};
    lastIds_[slot] = creation.view % wire::idsPerSlot;
    passToOthers(creation.sender, event);
}

void Room::destroy(const wire::Destroy& request, ByteView event) {
    auto view = views_.find(request.view);
    if (view == views_.end() || !view->second.creation || !acts(request.sender, request.view)) return;
    forgetObject(request.view);
    passToOthers(request.sender, event);
}

void Room::transfer(const wire::Transfer& request, ByteView event) {
    bool isPossible = request.to ? members_.contains(request.to) : slotOf(request.view) == 0;
    if (!isPossible || !acts(request.sender, request.view)) return;
    if (request.to && !canTakeGift(request.to)) {    // the sender has given it away already, so he gets it back
        ByteWriter back;
        wire::write(back, wire::Transfer{0, request.view, views_[request.view].owner});
        return passTo(members_.at(request.sender), back.data());
    }
    views_[request.view].owner = request.to;
    if (request.to && slotOf(request.view) != members_.at(request.to).slot)
        members_.at(request.to).gifts.insert(request.view);
    passToOthers(0, event);
}

// The objects of an owner that have ids of this slot.
size_t Room::countObjects(int slot, int32_t owner) const {
    const auto isOwn = [&](const auto& view) { return view.second.creation && view.second.owner == owner; };
    return std::count_if(views_.lower_bound(slot * wire::idsPerSlot), views_.lower_bound((slot + 1) * wire::idsPerSlot),
                         isOwn);
}

// The ids of the giver's place stay in use, and somebody else may get that place.
bool Room::canTakeGift(int32_t actor) {
    std::set<uint16_t>& gifts = members_.at(actor).gifts;
    std::erase_if(gifts, [&](uint16_t id) { return !views_.contains(id) || views_.at(id).owner != actor; });
    return gifts.size() < limits::gifts;
}

void Room::stream(wire::Stream stream, ByteView event) {
    for (const wire::Record& record : stream.records) readValues(record.values);
    // Leaves out records of objects that were destroyed or given away while the stream was on its way.
    size_t stale = std::erase_if(stream.records, [&](auto& record) { return !acts(stream.sender, record.view); });
    ByteWriter rest;
    if (stale) wire::write(rest, stream);
    for (const auto& [actor, member] : members_) {
        if (actor != stream.sender && member.session && !stream.records.empty())
            member.session->passStream(stream, stale ? ByteView(rest.data()) : event);
    }
}

bool Room::acts(int32_t actor, uint16_t view) const {
    if (view % wire::idsPerSlot == 0) return false;    // no object has such an id
    auto known = views_.find(view);
    if (known == views_.end()) return slotOf(view) == 0 && actor == master_;
    return actor == (known->second.owner ? known->second.owner : master_);
}

// Members can leave 60,000 events in a room, and send thousands in a second. So none of these may search all that is kept.
Room::KeptEvents::iterator Room::keep(int32_t sender, ByteView event) {
    Member& member = members_.at(sender);
    check(member.keptEvents < limits::keptEvents && member.keptBytes + event.size() <= limits::keptBytes,
          "too much to keep for others");
    ++member.keptEvents;
    member.keptBytes += event.size();
    return kept_.insert(kept_.end(), {sender, Bytes(event.begin(), event.end())});
}

void Room::forget(KeptEvents::iterator kept) {
    if (const auto sender = members_.find(kept->sender); sender != members_.end()) {
        --sender->second.keptEvents;
        sender->second.keptBytes -= kept->event.size();
    }
    kept_.erase(kept);
}

// View 0: the calls to all objects.
void Room::forgetCalls(Member& sender, uint16_t view) {
    auto& calls = sender.keptCalls;
    const auto [first, last] = view ? calls.equal_range(view) : std::pair(calls.begin(), calls.end());
    for (auto call = first; call != last; ++call) forget(call->second);
    calls.erase(first, last);
}

void Room::forgetObject(uint16_t id) {
    for (auto& [_, member] : members_) forgetCalls(member, id);
    if (const auto& creation = views_.at(id).creation) forget(*creation);
    views_.erase(id);
}

void Room::forgetObjectsOf(int32_t actor) {
    for (auto next = views_.begin(); next != views_.end();) {
        auto current = next++;
        auto& [id, view] = *current;
        if (view.owner != actor) continue;
        if (slotOf(id) == 0)
            view.owner = 0;    // the object belongs to the room again
        else
            forgetObject(id);
    }
}

void Room::passTo(const Member& member, ByteView event) {
    if (member.session) member.session->pass(event);
}

void Room::passToOthers(int32_t sender, ByteView event) {
    for (const auto& [actor, member] : members_) {
        if (actor != sender) passTo(member, event);
    }
}

template<class Message>
void Room::tellOthers(int32_t sender, const Message& message) {
    ByteWriter packed;
    wire::write(packed, message);
    passToOthers(sender, packed.data());
}

}
