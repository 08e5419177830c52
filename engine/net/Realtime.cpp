#include "engine/net/Realtime.h"

#include "engine/base/Clock.h"
#include "engine/base/Log.h"

#include <algorithm>
#include <limits>

namespace tess {

namespace {

Realtime* theRealtime = nullptr;

// In seconds. Three rejoins, as a battle allows, take as long as the relay keeps the player's place.
constexpr double rejoinFor = 20, rejoinPause = 0.5;

// True when the relay has given up the player's place, or another connection of his has it.
bool endsStay(wire::Reason reason) {
    using enum wire::Reason;
    return reason == playsElsewhere || reason == newConnection || reason == kicked || reason == banned;
}

}

Realtime::Realtime() {
    if (!theRealtime) theRealtime = this;
    player_->realtime_ = this;
}

Realtime::~Realtime() {
    if (room_ && connection_) {    // the player has closed the game, so the room needn't keep his place
        send(wire::Leave());
        flush();
    }
    if (theRealtime == this) theRealtime = nullptr;
}

Realtime& Realtime::current() {
    if (!theRealtime) throw std::logic_error("there is no realtime client");
    return *theRealtime;
}

const char* Realtime::stateName() const {
    constexpr const char* names[] = {"idle", "connecting", "in lobby", "in room", "disconnected"};
    return names[static_cast<int>(state_)];
}

// Connection

void Realtime::connect(std::string version) {
    setOfflineMode(false);
    if (connection_) return;
    if (std::exchange(disconnecting_, false)) endStay();
    rejoinUntil_ = 0;
    forgetRoom();
    version_ = std::move(version);
    openConnection();
}

bool Realtime::reconnectAndRejoin() {
    if (connection_ || offline_) return false;
    if (std::exchange(disconnecting_, false)) endStay();
    if (!lostRoom_) return false;
    rejoinUntil_ = steadyTime() + rejoinFor;
    openConnection();
    return true;
}

void Realtime::openConnection() {
    farewell_.reset();
    connection_ = connector(address);
    clock_.reset();
    if (steadyTime() < cutUntil_) connection_->cut(cutUntil_ - steadyTime());
    state_ = State::connecting;
    wire::Login login{wire::protocol, version_, player_->nickname, {}};
    for (const auto& [name, text] : credentials) login.credentials.push_back({name, text});
    send(login);
    flush();
}

void Realtime::disconnect() {
    if (offline_) return setOfflineMode(false);
    if (!connection_ && !rejoinUntil_) return;
    flush();
    connection_.reset();
    connected_ = false;
    disconnecting_ = true;
}

void Realtime::setOfflineMode(bool on) {
    if (offline_ == on) return;
    flush();
    disconnecting_ = false;
    endStay();
    forgetRoom();
    offline_ = on;
    state_ = State::idle;
}

// Drops unread messages and all networked objects. The room can be rejoined.
void Realtime::endStay() {
    connection_.reset();
    connected_ = false;
    rejoinUntil_ = 0;
    message_.clear();
    position_ = 0;
    out_.take();
    entering_ = searchingFriends_ = false;
    leaving_ = 0;
    roomList_.reset();
    objects_.removeAll();
    if (!room_) return;
    forgetRoom();
    lostRoom_ = std::move(room_);
}

void Realtime::forgetRoom() {
    if (lostRoom_) formerRooms_.push_back(std::move(lostRoom_));
}

void Realtime::lose(std::optional<ConnectionEnd> cause) {
    bool mayPass = cause && *cause != ConnectionEnd::refused && *cause != ConnectionEnd::closedByServer;
    bool triesAgain = mayPass && steadyTime() < rejoinUntil_;
    double rejoinUntil = rejoinUntil_;
    endStay();
    if (farewell_ && endsStay(*farewell_)) forgetRoom();
    if (triesAgain) {
        rejoinUntil_ = rejoinUntil;
        nextTryAt_ = steadyTime() + rejoinPause;
        return;
    }
    state_ = State::disconnected;
    if (cause) listeners.tell(&RealtimeListener::connectionFailed, static_cast<int>(*cause));
    listeners.tell(&RealtimeListener::disconnected);
}

void Realtime::cut(double seconds) {
    cutUntil_ = steadyTime() + seconds;
    if (connection_) connection_->cut(seconds);
}

// Between frames

void Realtime::dispatch() {
    formerRooms_.clear();
    if (room_) room_->departed_.clear();
    if (!queueRunning) objects_.hold();
    while (queueRunning && handleNext()) {
    }
    if (rejoinUntil_ && !connection_ && !disconnecting_ && steadyTime() >= nextTryAt_) openConnection();
    if (state_ == State::inRoom && connected_ && steadyTime() >= streamsAt_) {
        streamsAt_ = std::max(streamsAt_, steadyTime() - 0.1) + 1.0 / streamsPerSecond;
        objects_.writeStreams();
    }
    flush();
}

bool Realtime::handleNext() {
    if (std::exchange(disconnecting_, false)) {
        lose({});
        return true;
    }
    if (position_ < message_.size()) {
        handlePart();
        return true;
    }
    std::optional<Connection::Event> event = connection_ ? connection_->next() : std::nullopt;
    if (!event) return false;
    message_ = std::move(event->message);
    position_ = 0;
    arrivedAt_ = event->at;
    if (message_.empty()) lose(event->end);
    return true;
}

void Realtime::handlePart() {
    try {
        ByteReader reader(message_);
        reader.setPosition(position_);
        switch (auto kind = reader.read<wire::Kind>()) {
        case wire::Kind::welcome: return take<wire::Welcome>(reader);
        case wire::Kind::refused: return take<wire::Refused>(reader);
        case wire::Kind::goodbye: return take<wire::Goodbye>(reader);
        case wire::Kind::pong: return take<wire::Pong>(reader);
        case wire::Kind::roomList: return take<wire::RoomList>(reader);
        case wire::Kind::friendsFound: return take<wire::FriendsFound>(reader);
        case wire::Kind::entered: return take<wire::Entered>(reader);
        case wire::Kind::enterFailed: return take<wire::EnterFailed>(reader);
        case wire::Kind::left: return take<wire::Left>(reader);
        case wire::Kind::playerJoined: return takeEvent<wire::PlayerJoined>(reader);
        case wire::Kind::playerLeft: return takeEvent<wire::PlayerLeft>(reader);
        case wire::Kind::masterSwitched: return takeEvent<wire::MasterSwitched>(reader);
        case wire::Kind::written: return takeEvent<wire::Written>(reader);
        case wire::Kind::setRoom: return takeEvent<wire::SetRoom>(reader);
        case wire::Kind::write: return takeEvent<wire::Write>(reader);
        case wire::Kind::call: return takeEvent<wire::Call>(reader);
        case wire::Kind::create: return takeEvent<wire::Create>(reader);
        case wire::Kind::destroy: return takeEvent<wire::Destroy>(reader);
        case wire::Kind::transfer: return takeEvent<wire::Transfer>(reader);
        case wire::Kind::stream: return takeEvent<wire::Stream>(reader);
        default: throw std::invalid_argument("an unknown message " + std::to_string(static_cast<int>(kind)));
        }
    } catch (const std::exception& error) {
        logError(std::string("the relay sent ") + error.what());
        lose(ConnectionEnd::lost);
    }
}

// `position_` moves on first, since a listener may end the connection or stop the queue.
template<class Message>
void Realtime::take(ByteReader& reader) {
    auto message = wire::read<Message>(reader);
    position_ = reader.position();
    on(message);
}

template<class Event>
void Realtime::takeEvent(ByteReader& reader) {
    auto event = wire::read<Event>(reader);
    position_ = reader.position();
    if (!room_ || leaving_) return;
    constexpr bool isSeen = std::is_same_v<Event, wire::Call> || std::is_same_v<Event, wire::Create> ||
                            std::is_same_v<Event, wire::Write> || std::is_same_v<Event, wire::Stream>;
    if constexpr (isSeen) {
        Ref<NetworkPlayer> sender = room_->player(event.sender);
        bool isHidden = isBanned && sender && isBanned(sender->userId);
        if constexpr (std::is_same_v<Event, wire::Create>) objects_.note(event);
        if (isHidden) return;
    }
    if constexpr (std::is_same_v<Event, wire::PlayerLeft>) objects_.removeOf(event.actor);
    if constexpr (requires { objects_.on(event); })
        objects_.on(event);
    else
        room_->on(event);
    constexpr bool mayChangeMaster = std::is_same_v<Event, wire::PlayerLeft> || std::is_same_v<Event, wire::MasterSwitched>;
    if (mayChangeMaster && room_ && player_->isMaster()) objects_.removeRefused();
}

void Realtime::queue(ByteView part) {
    if (part.size() > wire::longestToRelay) throw std::length_error("a message is too long to be sent");
    if (!connection_) return;
    if (out_.position() + part.size() > wire::longestToRelay) flush();
    out_.write(part);
    ++queued_;
}

void Realtime::flush() {
    if (connection_ && out_.position() > 0) connection_->send(out_.take());
}

// Login and clock

void Realtime::on(const wire::Welcome& answer) {
    player_->userId = answer.userId;
    connected_ = true;
    regions.chooseBest();
    if (rejoinUntil_) {
        send(wire::Enter{wire::How::rejoin, lostRoom_->name(), player_->number(), {}, {}, {}, {}});
        entering_ = true;
    } else {
        state_ = State::inLobby;
    }
    listeners.tell(&RealtimeListener::connected);
}

void Realtime::on(const wire::Refused& answer) {
    listeners.tell(&RealtimeListener::authenticationFailed, answer.reason);
    if (connection_) lose(ConnectionEnd::refused);
}

void Realtime::on(const wire::Goodbye& message) {
    logWarning(std::string("the relay has closed the connection: ") +
               (message.rule.empty() ? wire::textOf(message.reason) : message.rule));
    farewell_ = message.reason;
    lose(ConnectionEnd::closedByServer);
}

void Realtime::on(const wire::Pong& answer) {
    clock_.learn(answer.sentAt, answer.time, arrivedAt_);
    playersOnline_ = answer.players;
}

// Offline rooms use game time, so they pause with the game.
double Realtime::time() const { return offline_ ? gameTime() : clock_.time(steadyTime()); }

int Realtime::milliseconds() const { return static_cast<int32_t>(static_cast<int64_t>(time() * 1000)); }

// Values

std::vector<uint8_t> Realtime::pack(const Value& value) { return writeValues({&value, 1}, this); }

wire::Properties Realtime::pack(const Table& table) {
    wire::Properties properties;
    for (const auto& [key, value] : table) properties.push_back({key, pack(value)});
    return properties;
}

Table Realtime::unpack(const wire::Properties& properties) {
    Table table;
    for (const auto& [key, value] : properties) table.set(key, unpack(value));
    return table;
}

Reference Realtime::numberOf(const Ref<Referable>& target) {
    if (Ref<NetworkView> view = target.as<NetworkView>(); view && view->id) return {Reference::To::view, view->id};
    if (Ref<NetworkPlayer> player = target.as<NetworkPlayer>(); player && player->number())
        return {Reference::To::player, player->number()};
    throw WrongKind("other players know only networked objects and players");
}

Ref<Referable> Realtime::find(Reference reference) {
    if (reference.to == Reference::To::view) return objects_.find(reference.number);
    return room_ ? room_->player(reference.number) : nullptr;
}

}
