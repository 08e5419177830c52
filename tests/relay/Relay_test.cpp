#include "services/relay/Relay.h"

#include "engine/base/Log.h"
#include "engine/wire/values.h"
#include "services/relay/limits.h"

#include <gmock/gmock.h>

#include <ctime>
#include <variant>

using namespace tess;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

Bytes packed(std::vector<Value> values) { return writeValues(values); }
wire::Properties properties(std::initializer_list<std::pair<std::string, Value>> entries) {
    wire::Properties properties;
    for (const auto& [key, value] : entries) properties.push_back({key, packed({value})});
    return properties;
}

// A connection that speaks the plain protocol and remembers what it hears.
class Client : public Relay::Link {
public:
    using Part = std::variant<wire::Welcome, wire::Refused, wire::Goodbye, wire::Pong, wire::RoomList, wire::FriendsFound,
                              wire::Entered, wire::EnterFailed, wire::Left, wire::PlayerJoined, wire::PlayerLeft,
                              wire::MasterSwitched, wire::Written, wire::SetRoom, wire::Write, wire::Call, wire::Create,
                              wire::Destroy, wire::Transfer, wire::Stream>;

    Client(Relay& relay, int account, std::string version = "1", std::string home = "")
        : account(account), relay_(relay), home_(std::move(home)) {
        relay.opened(*this);
        say(wire::Login{wire::protocol, version, "nick", {{"id", std::to_string(account)}, {"token", "good"}}});
    }
    ~Client() override { relay_.closed(*this); }

    void send(Bytes message) override {
        ByteReader reader(message);
        while (reader.left() > 0) heard.push_back(read(reader, static_cast<Part*>(nullptr)));
    }
    void close() override { isClosed = true; }
    size_t backlog() const override { return waiting; }
    std::string address() const override { return home_; }

    template<class... Messages>
    void say(const Messages&... messages) {
        ByteWriter message;
        (wire::write(message, messages), ...);
        relay_.received(*this, message.data());
    }
    // Enters and answers what it was told of the room.
    wire::Entered enter(wire::How how, int32_t oldActor = 0, const std::string& room = "room",
                        const std::string& password = "") {
        wire::Enter request{how, room, oldActor, {}, {}, {}, password};
        request.options.maximum = 3;
        request.options.placeKeptFor = 60000;
        request.options.lobbyKeys = {"m"};
        request.properties = properties({{"m", int64_t(5)}, {"hidden", 1}});
        request.own = properties({{"@name", "Ann"}});
        heard.clear();
        say(request);
        auto answers = take<wire::Entered>();
        if (answers.empty()) return {};
        actor = answers[0].actor;
        return answers[0];
    }
    void create(uint16_t view) { say(wire::Create{actor, 0, view, "hub", {}, noRotation, packed({{}})}); }
    void call(const char* method, uint16_t view, wire::Target target = wire::Target::all, int32_t player = 0) {
        say(wire::Call{actor, 0, target, player, view, method, {}});
    }

    // Returns the received messages of a kind, and forgets them.
    template<class Message>
    std::vector<Message> take() {
        std::vector<Message> found;
        std::erase_if(heard, [&](const Part& part) {
            if (auto* message = std::get_if<Message>(&part)) found.push_back(*message);
            return std::holds_alternative<Message>(part);
        });
        return found;
    }
    std::vector<std::string> events() const {
        std::vector<std::string> events;
        for (const Part& part : heard) {
            if (auto* call = std::get_if<wire::Call>(&part)) events.push_back(call->method);
            if (auto* creation = std::get_if<wire::Create>(&part)) events.push_back(std::to_string(creation->view));
        }
        return events;
    }

    const int account;
    std::vector<Part> heard;
    int32_t actor = 0;
    bool isClosed = false;
    size_t waiting = 0;

private:
    template<class... Messages>
    static Part read(ByteReader& reader, std::variant<Messages...>*) {
        auto kind = reader.read<wire::Kind>();
        Part part;
        (void)((kind == Messages::kind && (part = wire::read<Messages>(reader), true)) || ...);
        return part;
    }
    Relay& relay_;
    const std::string home_;
};

class RelayTest : public testing::Test {
protected:
    RelayTest() { setLogEcho(LogEcho::nothing); }
    void pass(double seconds) {
        for (; seconds > 0; seconds -= 1) {
            now += 1;
            for (Client* client : awake) client->say(wire::Ping{now});
            relay.tick();
        }
    }

    double now = 100;
    std::vector<Client*> awake;
    Relay relay{[](const std::string& id, const std::string& token, auto&) {
                    return token == "good" ? std::optional<int64_t>(std::stoll(id)) : std::nullopt;
                },
                [this] { return now; }};
};

}

TEST_F(RelayTest, LateJoinersHearWhatIsLeftInItsOldOrder) {
    Client ann(relay, 1), bob(relay, 2);
    EXPECT_TRUE(ann.enter(wire::How::create).created);
    bob.enter(wire::How::join);
    ann.create(1001);
    ann.call("_first", 1001, wire::Target::allBuffered);
    bob.create(2001);
    bob.call("_second", 1001, wire::Target::allBuffered);
    bob.call("_live", 1001);
    ann.create(1002);
    EXPECT_THAT(ann.events(), ElementsAre("2001", "_second", "_live"));
    EXPECT_THAT(bob.events(), ElementsAre("1001", "_first", "1002"));

    Client cid(relay, 3);
    cid.enter(wire::How::join);
    EXPECT_THAT(cid.events(), ElementsAre("1001", "_first", "2001", "_second", "1002"));

    ann.say(wire::Destroy{1, 1002});
    ann.say(wire::Destroy{1, 2001});    // not hers
    ann.say(wire::RemoveCalls{1, 0});
    cid.say(wire::Leave());
    cid.enter(wire::How::join);
    EXPECT_THAT(cid.events(), ElementsAre("1001", "2001", "_second"));

    ann.say(wire::RemoveCalls{1, 1001});    // her object
    cid.say(wire::Leave());
    cid.enter(wire::How::join);
    EXPECT_THAT(cid.events(), ElementsAre("1001", "2001"));
}

TEST_F(RelayTest, ALostMemberKeepsPlaceAndObjectsForAWhile) {
    auto ann = std::make_unique<Client>(relay, 1);
    Client bob(relay, 2);
    awake = {&bob};
    ann->enter(wire::How::create);
    bob.enter(wire::How::join);
    ann->create(1001);
    ann->say(wire::Write{1, 1, 1, properties({{"@hp", 50}})});
    ann.reset();
    EXPECT_EQ(bob.take<wire::MasterSwitched>().at(0).master, 2);
    EXPECT_THAT(bob.take<wire::PlayerLeft>(), IsEmpty());

    pass(59);
    ann = std::make_unique<Client>(relay, 1);
    EXPECT_EQ(Client(relay, 3).enter(wire::How::rejoin, 1).actor, 0) << "the place belongs to its user";
    wire::Entered back = ann->enter(wire::How::rejoin, 1);
    EXPECT_EQ(back.actor, 1);
    EXPECT_EQ(back.slot, 1);
    EXPECT_EQ(back.lastId, 1);
    EXPECT_EQ(back.master, 2);
    EXPECT_EQ(back.members.at(0).properties.at(0).key, "@hp");
    EXPECT_THAT(ann->events(), ElementsAre("1001")) << "his own objects too";
    EXPECT_THAT(bob.take<wire::PlayerJoined>(), IsEmpty());

    ann.reset();
    pass(61);
    EXPECT_EQ(bob.take<wire::PlayerLeft>().at(0).actor, 1);
    EXPECT_EQ(Client(relay, 1).enter(wire::How::rejoin, 1).actor, 0);
    Client cid(relay, 3);
    wire::Entered late = cid.enter(wire::How::join);
    EXPECT_THAT(cid.events(), IsEmpty());
    EXPECT_EQ(late.actor, 3);
    EXPECT_EQ(late.slot, 1);
    EXPECT_EQ(late.lastId, 1) << "the counter of a slot goes on";
}

TEST_F(RelayTest, ARejoinReplacesAConnectionThatStillLooksAlive) {
    Client old(relay, 1), bob(relay, 2);
    old.enter(wire::How::create);
    bob.enter(wire::How::join);
    bob.heard.clear();
    Client fresh(relay, 1);
    EXPECT_EQ(fresh.enter(wire::How::join).actor, 0) << "a plain join is refused while the member is there";
    EXPECT_EQ(fresh.enter(wire::How::rejoin, 1).actor, 1);
    EXPECT_TRUE(old.isClosed);
    old.call("_ghost", 1001);
    EXPECT_THAT(bob.heard, IsEmpty());
    bob.call("_hello", 1001);
    EXPECT_THAT(fresh.events(), ElementsAre("_hello"));
}

TEST_F(RelayTest, APlainJoinGivesUpTheKeptPlace) {
    Client bob(relay, 2);
    auto ann = std::make_unique<Client>(relay, 1);
    bob.enter(wire::How::create);
    ann->enter(wire::How::join);
    ann->create(2001);
    ann = std::make_unique<Client>(relay, 1);
    EXPECT_EQ(ann->enter(wire::How::join).actor, 3);
    EXPECT_EQ(bob.take<wire::PlayerLeft>().at(0).actor, 2);
    EXPECT_THAT(ann->events(), IsEmpty());
}

TEST_F(RelayTest, AnAccountHasOnePlaceInOneRoom) {
    Client phone(relay, 1), bob(relay, 2);
    awake = {&phone, &bob};
    phone.enter(wire::How::create);
    bob.enter(wire::How::join);
    pass(30);
    Client computer(relay, 1);
    computer.enter(wire::How::create, 0, "another");
    EXPECT_TRUE(phone.isClosed);
    EXPECT_EQ(phone.take<wire::Goodbye>().size(), 1u);
    EXPECT_EQ(bob.take<wire::PlayerLeft>().at(0).master, 2);
    EXPECT_EQ(Client(relay, 1).enter(wire::How::rejoin, 1).actor, 0) << "the old place is gone";
    awake = {&computer, &bob};
    pass(50);
    auto visits = relay.attendance().of(1);
    ASSERT_EQ(visits.size(), 2u);
    EXPECT_EQ(visits[0].room, "another");
    EXPECT_EQ(visits[1].room, "room");
    ASSERT_EQ(visits[1].stays.size(), 2u);
    EXPECT_EQ(visits[1].stays[0].account, 1);
    EXPECT_DOUBLE_EQ(visits[1].stays[0].seconds, 30);
    EXPECT_DOUBLE_EQ(visits[1].stays[0].gone, 50);
    EXPECT_DOUBLE_EQ(visits[1].stays[1].seconds, 80) << "he is still there";
    pass(860);
    EXPECT_EQ(relay.attendance().of(1).size(), 1u);

    for (int i = 0; i < 20; ++i) {    // each over a line of its own, which is lost at once
        pass(1);
        EXPECT_TRUE(Client(relay, 1).enter(wire::How::create, 0, "room" + std::to_string(i)).created);
    }
    pass(1);
    Client watcher(relay, 3);
    EXPECT_EQ(watcher.enter(wire::How::join, 0, "room18").actor, 0) << "it went with the only place in it";
}

TEST_F(RelayTest, RefusedEntriesKeepNobodyOut) {
    Client phone(relay, 1), computer(relay, 1);
    phone.enter(wire::How::create);
    for (int i = 0; i < 40; ++i) {
        now += 0.5;
        EXPECT_EQ(computer.enter(wire::How::join).actor, 0) << "the account is there already";
    }
    EXPECT_TRUE(computer.enter(wire::How::create, 0, "another").created);
}

TEST_F(RelayTest, AKickedPlayerLosesHisPlaceAndHearsWhy) {
    Client ann(relay, 1), bob(relay, 2);
    ann.enter(wire::How::create);
    bob.enter(wire::How::join);
    relay.kick(2);
    EXPECT_EQ(bob.take<wire::Goodbye>().at(0).reason, wire::Reason::kicked);
    EXPECT_EQ(ann.take<wire::PlayerLeft>().at(0).actor, 2);
    Client back(relay, 2);
    EXPECT_EQ(back.enter(wire::How::join).actor, 0);
    EXPECT_EQ(back.take<wire::EnterFailed>().at(0).reason, wire::Reason::kicked);
    relay.dismiss(1);
    EXPECT_EQ(ann.take<wire::Goodbye>().at(0).reason, wire::Reason::banned);
    EXPECT_EQ(back.enter(wire::How::join).actor, 0);
    EXPECT_EQ(back.take<wire::EnterFailed>().at(0).reason, wire::Reason::noSuchRoom) << "nobody is left in it";
}

TEST_F(RelayTest, NobodyHidesHisAccountFromModerators) {
    Client eve(relay, 1), ann(relay, 2);
    wire::Enter request{wire::How::create, "room", 0, {}, {}, {}};
    request.options.publishUserIds = false;
    eve.say(request);
    EXPECT_EQ(ann.enter(wire::How::join).members.at(0).userId, "1");
}

TEST_F(RelayTest, AnAccountHasFewConnections) {
    Client player(relay, 1);
    player.enter(wire::How::create);
    std::vector<std::unique_ptr<Client>> more;
    for (size_t i = 0; i < relay::limits::connections; ++i) {
        now += 1;
        more.push_back(std::make_unique<Client>(relay, 1));
    }
    EXPECT_FALSE(player.isClosed) << "he plays there";
    EXPECT_TRUE(more.front()->isClosed);
    EXPECT_FALSE(more.back()->isClosed);
    EXPECT_FALSE(more[1]->isClosed);
}

TEST_F(RelayTest, PasswordsCantBeGuessed) {
    Client ann(relay, 1);
    ann.enter(wire::How::create, 0, "room", "x20");
    for (int i = 0; i <= 20; ++i) {
        now += 1;
        EXPECT_EQ(Client(relay, 2).enter(wire::How::join, 0, "room", "x" + std::to_string(i)).actor, 0) << i;
    }
    EXPECT_NE(Client(relay, 3).enter(wire::How::join, 0, "room", "x20").actor, 0)
        << "the guesses of others don't shut out friends";
    now += 60;
    EXPECT_NE(Client(relay, 2).enter(wire::How::join, 0, "room", "x20").actor, 0) << "nobody is shut out for long";
    Client cid(relay, 4);
    for (int i = 0; i < 20; ++i) cid.enter(wire::How::join, 0, "room", "x21");
    EXPECT_FALSE(cid.isClosed) << "he mistypes it";
}

TEST_F(RelayTest, SomePurposesLeadToFriendsOnly) {
    relay.areFriends = [](const std::string& user, const std::string& other) { return user + other == "21"; };
    auto enter = [&](Client& client, const std::string& room) {
        client.say(wire::Enter{wire::How::joinOrCreate, room, 0, {}, {}, {}, {}, "@squad"});
        return client.take<wire::Entered>().at(0).room;
    };
    Client ann(relay, 1), bob(relay, 2), cid(relay, 3);
    EXPECT_EQ(enter(ann, "first"), "first");
    EXPECT_EQ(enter(cid, "second"), "second");
    EXPECT_EQ(enter(bob, "third"), "first");
}

TEST_F(RelayTest, TheLobbyListsOpenRoomsOfTheOwnVersion) {
    Client ann(relay, 1), watcher(relay, 2), other(relay, 3, "2");
    awake = {&ann, &watcher, &other};
    ann.enter(wire::How::create);
    pass(1);
    watcher.take<wire::RoomList>();
    ann.say(wire::SetRoom{1, wire::RoomSetting::maximum, 12}, wire::Write{1, 0, 1, properties({{"m", int64_t(7)}})});
    pass(1);
    auto changes = watcher.take<wire::RoomList>();
    ASSERT_EQ(changes.size(), 1u);
    const wire::RoomEntry& entry = changes[0].rooms.at(0);
    EXPECT_EQ(entry.name, "room");
    EXPECT_EQ(entry.count, 1);
    EXPECT_EQ(entry.maximum, 12);
    ASSERT_EQ(entry.properties.size(), 1u);
    EXPECT_EQ(readWholeValue(entry.properties[0].value), Value(int64_t(7)));
    for (const auto& list : other.take<wire::RoomList>()) EXPECT_THAT(list.rooms, IsEmpty());
    EXPECT_EQ(other.enter(wire::How::join).actor, 0);
    for (Client* client : {&watcher, &ann}) {    // ann may not know yet that she is no longer in the lobby
        client->say(wire::FindFriends{{"3", "1"}});
        EXPECT_EQ(client->take<wire::FriendsFound>().at(0).friends.at(0).room, "room");
    }
    relay.mayFind = [](const std::string&, const std::string&) { return false; };
    watcher.say(wire::FindFriends{{"1"}});
    EXPECT_THAT(watcher.take<wire::FriendsFound>().at(0).friends, IsEmpty()) << "he is nobody's friend";

    ann.say(wire::SetRoom{1, wire::RoomSetting::open, false});
    pass(1);
    EXPECT_THAT(watcher.take<wire::RoomList>().at(0).removed, ElementsAre("room"));
    EXPECT_EQ(watcher.enter(wire::How::join).actor, 0) << "closed";
    ann.say(wire::Leave());
    EXPECT_TRUE(watcher.enter(wire::How::joinOrCreate).created) << "the old room went with its last member";
}

TEST_F(RelayTest, TheStateOfARoomIsWrittenByItsMaster) {
    Client ann(relay, 1), bob(relay, 2);
    ann.enter(wire::How::create);
    ann.say(wire::Write{1, 0, 1, properties({{"state", 3}})});
    bob.enter(wire::How::join);
    ann.take<wire::Write>();
    bob.create(2001);
    bob.say(wire::Write{2, 0, 1, properties({{"m", int64_t(9)}, {"state", 8}, {"new", 1}, {"bot@2001", 1}, {"bot@1", 1}})});
    auto heard = ann.take<wire::Write>();
    ASSERT_EQ(heard.size(), 1u);
    std::vector<std::string> keys;
    for (const wire::Property& property : heard[0].properties) keys.push_back(property.key);
    EXPECT_THAT(keys, ElementsAre("bot@2001"));
    auto corrected = bob.take<wire::Write>();
    ASSERT_EQ(corrected.size(), 1u) << "he gets back what he may not write";
    EXPECT_EQ(readWholeValue(corrected[0].properties.at(0).value), Value(int64_t(5)));
    EXPECT_EQ(readWholeValue(corrected[0].properties.at(1).value), Value(3));
}

TEST_F(RelayTest, TheSettingsOfARoomAreItsMasters) {
    Client ann(relay, 1), bob(relay, 2), cid(relay, 3);
    ann.enter(wire::How::create);
    for (Client* each : {&bob, &cid}) each->enter(wire::How::join);
    using wire::RoomSetting;
    auto set = [](Client& who, RoomSetting what, uint8_t value) { who.say(wire::SetRoom{who.actor, what, value}); };
    set(bob, RoomSetting::open, 0);
    EXPECT_EQ(bob.take<wire::SetRoom>().at(0).value, 1) << "he gets back what he may not change";
    set(bob, RoomSetting::visible, 0);
    EXPECT_THAT(ann.take<wire::SetRoom>(), IsEmpty());
    set(cid, RoomSetting::visible, 0);
    EXPECT_EQ(ann.take<wire::SetRoom>().at(0).value, 0) << "most members hide it";
    set(ann, RoomSetting::maximum, 2);
    EXPECT_EQ(bob.take<wire::SetRoom>().back().value, 2);
}

TEST_F(RelayTest, ARoomIsShownAgainWhenThoseWhoHidItAreGone) {
    Client ann(relay, 1), eve(relay, 2), dan(relay, 3);
    auto hide = [](Client& who) { who.say(wire::SetRoom{who.actor, wire::RoomSetting::visible, 0}); };
    ann.enter(wire::How::create);
    for (Client* each : {&eve, &dan}) each->enter(wire::How::join), hide(*each);
    EXPECT_EQ(ann.take<wire::SetRoom>().at(0).value, 0);
    for (Client* each : {&eve, &dan}) each->say(wire::Leave());
    EXPECT_EQ(ann.take<wire::SetRoom>().at(0).value, 1);

    for (Client* each : {&eve, &dan}) each->enter(wire::How::join);
    for (Client* each : {&ann, &eve}) hide(*each);
    for (Client* each : {&ann, &eve}) each->say(wire::Leave());
    EXPECT_EQ(dan.take<wire::SetRoom>().back().value, 0) << "its master has hidden it for good";
}

TEST_F(RelayTest, AMasterShutsNewcomersOutOnlyIfHisOneFellowAgrees) {
    Client ann(relay, 1), bob(relay, 2);
    ann.enter(wire::How::create);
    bob.enter(wire::How::join);
    using wire::RoomSetting;
    auto set = [](Client& who, RoomSetting what, uint8_t value) {
        who.say(wire::SetRoom{who.actor, what, value});
        return who.take<wire::SetRoom>();
    };
    set(ann, RoomSetting::visible, 0);
    set(bob, RoomSetting::visible, 1);
    EXPECT_EQ(set(ann, RoomSetting::visible, 0).back().value, 1);
    EXPECT_EQ(set(ann, RoomSetting::open, 0).back().value, 1);
    set(bob, RoomSetting::visible, 0);    // the battle is over
    EXPECT_EQ(set(ann, RoomSetting::visible, 0).back().value, 0);
    ann.say(wire::Write{1, 0, 1, properties({{"pw", "*"}})});
    EXPECT_THAT(bob.take<wire::Write>(), IsEmpty()) << "nobody would join a room with a password";
}

TEST_F(RelayTest, MostMembersReplaceAMasterWhoHoldsThemUp) {
    Client ann(relay, 1), bob(relay, 2), cid(relay, 3);
    ann.enter(wire::How::create);
    for (Client* each : {&bob, &cid}) each->enter(wire::How::join);
    auto wait = [](Client& who, bool waits) { who.say(wire::SetRoom{who.actor, wire::RoomSetting::waiting, waits}); };
    wait(cid, true);
    wait(cid, false);
    wait(bob, true);
    EXPECT_THAT(cid.take<wire::MasterSwitched>(), IsEmpty()) << "one of three";
    wait(cid, true);
    EXPECT_EQ(ann.take<wire::MasterSwitched>().at(0).master, 2);
    wait(ann, true);
    EXPECT_THAT(cid.take<wire::SetRoom>(), IsEmpty());
    EXPECT_EQ(cid.take<wire::MasterSwitched>().size(), 1u) << "the others wait no more";

    ann.create(1);    // the news that she has lost the role is still on its way
    EXPECT_EQ(ann.take<wire::Destroy>().at(0).view, 1);
    bob.create(1);
    ann.create(1);
    EXPECT_THAT(ann.take<wire::Destroy>(), IsEmpty()) << "she has got the new master's object";
    EXPECT_FALSE(ann.isClosed);
    EXPECT_THAT(cid.events(), ElementsAre("1"));
}

TEST_F(RelayTest, MembersBearTheNamesOfTheirAccounts) {
    std::map<int64_t, std::string> names{{1, "Ann"}, {2, "[ABC]Bob"}};
    relay.nameOf = [&](int64_t account) { return names.at(account); };
    auto nameIn = [](const wire::Properties& properties) {
        const auto name = std::ranges::find(properties, "@name", &wire::Property::key);
        return name == properties.end() ? "" : readWholeValue(name->value).as<std::string>("");
    };
    Client ann(relay, 1), bob(relay, 2);
    ann.enter(wire::How::create);
    EXPECT_EQ(nameIn(bob.enter(wire::How::join).members.at(1).properties), "[ABC]Bob");
    EXPECT_EQ(nameIn(ann.take<wire::PlayerJoined>().at(0).member.properties), "[ABC]Bob");

    names[2] = "Bob";    // he has left his clan
    bob.say(wire::Write{2, 2, 1, properties({{"@name", "Ann"}, {"@hp", 5}})});
    const wire::Properties heard = ann.take<wire::Write>().at(0).properties;
    ASSERT_EQ(heard.size(), 1u);
    EXPECT_EQ(heard[0].key, "@hp");
    EXPECT_EQ(nameIn(bob.take<wire::Write>().at(0).properties), "[ABC]Bob") << "he keeps his name in this room";
    Client again(relay, 2);
    EXPECT_EQ(nameIn(again.enter(wire::How::rejoin, 2).members.at(1).properties), "[ABC]Bob");
    again.say(wire::Leave());
    EXPECT_EQ(nameIn(again.enter(wire::How::join).members.at(1).properties), "Bob");
}

TEST_F(RelayTest, RoomsOfOneAddressDontFloodTheLobby) {
    Client watcher(relay, 1);
    awake = {&watcher};
    auto roomsListed = [&] {
        std::pair<size_t, size_t> found;    // entries and bytes
        for (const auto& list : watcher.take<wire::RoomList>()) {
            found.first += list.rooms.size();
            for (const auto& room : list.rooms) found.second += room.name.size();
        }
        return found;
    };
    std::vector<std::unique_ptr<Client>> hosts;
    auto open = [&](int count, const std::string& home, size_t length) {
        for (int i = 0; i < count; ++i) {
            const int account = 10 + static_cast<int>(hosts.size());
            hosts.push_back(std::make_unique<Client>(relay, account, "1", home));
            std::string name = std::to_string(account);
            name.resize(length, 'x');
            ASSERT_TRUE(hosts.back()->enter(wire::How::create, 0, name).created);
            awake.push_back(hosts.back().get());
        }
    };
    auto changeAll = [&](int value) {
        for (auto& host : hosts) host->say(wire::Write{1, 0, 1, properties({{"m", int64_t(value)}})});
    };
    open(30, "school", 40);
    for (int second = 1; second <= 20; ++second) {
        roomsListed();
        changeAll(second);
        pass(1);
        ASSERT_EQ(roomsListed().first, 30u) << "players of one school don't wait";
    }
    open(80, "stranger", 250);
    roomsListed();
    size_t bytes = 0;
    for (int second = 1; second <= 20; ++second) {
        changeAll(second);
        pass(1);
        const auto [entries, size] = roomsListed();
        EXPECT_GE(entries, 30u);
        bytes += size;
    }
    EXPECT_LT(bytes / 20, 5000u);
}

TEST_F(RelayTest, AFloodFromOneAddressEndsAndItsNeighboursStay) {
    std::vector<std::unique_ptr<Client>> pupils, flooders;
    for (int i = 0; i < 30; ++i) pupils.push_back(std::make_unique<Client>(relay, 100 + i, "1", "school"));
    for (int i = 0; i < 20; ++i) flooders.push_back(std::make_unique<Client>(relay, 200 + i, "1", "school"));
    for (auto& each : pupils) each->enter(wire::How::joinOrCreate, 0, "room" + std::to_string(each->account / 3));
    for (auto& each : flooders) each->enter(wire::How::joinOrCreate, 0, "bad" + std::to_string(each->account / 3));
    auto speak = [&](Client& who, size_t bytes) {
        who.say(wire::Call{who.actor, 0, wire::Target::all, 0, 1, "_x", packed({Bytes(bytes)})});
    };
    for (int i = 0; i < 60; ++i) {
        now += 1;
        for (auto& each : pupils) speak(*each, 6'000);
        for (auto& each : flooders) speak(*each, 50'000);
    }
    EXPECT_EQ(std::ranges::count_if(pupils, [](auto& each) { return each->isClosed; }), 0);
    EXPECT_LE(std::ranges::count_if(flooders, [](auto& each) { return !each->isClosed; }), 5);
}

TEST_F(RelayTest, AFloodEndsOverNewLinesToo) {
    Client ann(relay, 1);
    ann.enter(wire::How::create);
    auto eve = std::make_unique<Client>(relay, 2);
    eve->enter(wire::How::join);
    for (int line = 0; line < 50; ++line) {
        eve = std::make_unique<Client>(relay, 2);
        eve->enter(wire::How::rejoin, 2);
        for (int i = 0; i < 4; ++i) eve->say(wire::Call{2, 0, wire::Target::all, 0, 1, "_x", packed({Bytes(60'000)})});
    }
    EXPECT_LT(ann.take<wire::Call>().size(), 20);
}

TEST_F(RelayTest, ARoomThatKeepsMuchTakesNoMoreTime) {
    Client ann(relay, 1), bob(relay, 2), eve(relay, 3);
    for (Client* each : {&ann, &bob, &eve}) each->enter(wire::How::joinOrCreate);
    auto timeOfRemovals = [&] {
        ByteWriter removals;
        for (int i = 0; i < 4500; ++i) wire::write(removals, wire::RemoveCalls{eve.actor, 7});
        const std::clock_t begin = std::clock();
        for (int i = 0; i < 30; ++i) {
            now += 4;
            relay.received(eve, removals.data());
        }
        return std::clock() - begin;
    };
    const std::clock_t before = timeOfRemovals();
    now += 4;
    for (Client* each : {&ann, &bob, &eve}) {
        for (int i = 0; i < 1900; ++i) each->call("_x", 1, wire::Target::allBuffered);
    }
    EXPECT_LT(timeOfRemovals(), 5 * before);
    EXPECT_FALSE(eve.isClosed);
}

TEST_F(RelayTest, NobodyUsesUpTheRoomPropertiesOfOthers) {
    Client ann(relay, 1);
    ann.enter(wire::How::create);
    for (int account = 2; account < 8; ++account) {
        Client bob(relay, account);
        bob.enter(wire::How::join);
        bob.create(2001);
        bob.say(wire::Write{bob.actor, 0, 1, properties({{"junk@2001", Bytes(16000)}})});
        EXPECT_FALSE(bob.isClosed);
        bob.say(wire::Write{bob.actor, 0, 2, properties({{"more@2001", Bytes(16000)}})});
        EXPECT_TRUE(bob.isClosed);
        ann.say(wire::Write{1, 0, 1, properties({{"state", account}, {"m", int64_t(account)}})});
        ASSERT_FALSE(ann.isClosed) << account;
        now += 100;
        ann.say(wire::Ping());
        relay.tick();    // the place is free again
    }
    Client cid(relay, 9);
    for (const wire::Property& property : cid.enter(wire::How::join).properties)
        EXPECT_NE(property.key, "more@2001") << "what was refused has not happened";
}

TEST_F(RelayTest, RoomObjectsPassToTheNextMaster) {
    Client ann(relay, 1), bob(relay, 2);
    ann.enter(wire::How::create);
    bob.enter(wire::How::join);
    ann.create(1);
    ann.create(1001);
    ann.create(1002);
    ann.say(wire::Transfer{1, 1002, 2});
    bob.say(wire::Destroy{2, 1});    // not his yet
    ann.say(wire::Leave());
    EXPECT_EQ(bob.take<wire::PlayerLeft>().at(0).master, 2);
    Client cid(relay, 3);
    wire::Entered room = cid.enter(wire::How::join);
    EXPECT_THAT(cid.events(), ElementsAre("1", "1002"));
    EXPECT_EQ(room.owners.at(0).view, 1002);
    EXPECT_EQ(room.owners.at(0).actor, 2);
    bob.say(wire::Destroy{2, 1});
    EXPECT_EQ(cid.take<wire::Destroy>().at(0).view, 1);
}

TEST_F(RelayTest, AMasterWhoNeverEntersTheBattleHoldsUpNobody) {
    Client idle(relay, 1), bob(relay, 2), cid(relay, 3);
    awake = {&idle, &bob, &cid};
    idle.enter(wire::How::create);
    bob.enter(wire::How::join);
    cid.enter(wire::How::join);
    pass(20);
    EXPECT_THAT(bob.take<wire::MasterSwitched>(), IsEmpty()) << "all wait in the lobby";
    cid.create(3001);
    pass(9);
    EXPECT_THAT(bob.take<wire::MasterSwitched>(), IsEmpty());
    pass(3);
    ASSERT_EQ(bob.take<wire::MasterSwitched>().size(), 1u);
    EXPECT_EQ(idle.take<wire::MasterSwitched>().at(0).master, 3);
}

TEST_F(RelayTest, GuestsTakeNoLobbyFromItsMaster) {
    Client ann(relay, 1), eve(relay, 2), dan(relay, 3);
    awake = {&ann, &eve, &dan};
    ann.say(wire::Enter{wire::How::create, "room", 0, {}, {}, {}});    // without a map
    for (Client* guest : {&eve, &dan}) {
        guest->enter(wire::How::join);
        guest->say(wire::SetRoom{guest->actor, wire::RoomSetting::waiting, 1});
    }
    eve.create(2001);
    pass(20);
    EXPECT_THAT(ann.take<wire::MasterSwitched>(), IsEmpty());
    for (const Value& map : {Value(7), Value()}) ann.say(wire::Write{1, 0, 1, properties({{"m", map}})});
    pass(20);
    EXPECT_EQ(ann.take<wire::MasterSwitched>().size(), 1u) << "no master goes back into a lobby";
}

TEST_F(RelayTest, ASlowLinkGetsTheNewestRecordsOnly) {
    Client ann(relay, 1), bob(relay, 2);
    ann.enter(wire::How::create);
    bob.enter(wire::How::join);
    ann.create(1001);
    bob.waiting = relay::limits::slowLink;
    for (int i = 0; i < 5; ++i) ann.say(wire::Stream{1, i, {{1001, packed({i})}, {2001, packed({i})}}});
    ann.call("_hello", 1001);
    EXPECT_THAT(bob.take<wire::Stream>(), IsEmpty());
    EXPECT_THAT(bob.events(), ElementsAre("1001", "_hello"));
    bob.waiting = 0;
    relay.tick();
    auto streams = bob.take<wire::Stream>();
    ASSERT_EQ(streams.size(), 1u);
    ASSERT_EQ(streams[0].records.size(), 1u) << "only the sender's own objects";
    EXPECT_EQ(streams[0].time, 4);
}

TEST_F(RelayTest, SilentAndUnknownClientsAreDropped) {
    Client ann(relay, 1);
    awake = {&ann};
    Client silent(relay, 2);
    pass(6);
    EXPECT_FALSE(silent.isClosed);
    pass(1);
    EXPECT_TRUE(silent.isClosed);
    EXPECT_FALSE(ann.isClosed);
    EXPECT_NEAR(ann.take<wire::Pong>().back().time, 7, 0.01);

    struct Stranger : Relay::Link {
        void send(Bytes) override {}
        void close() override { isClosed = true; }
        bool isClosed = false;
    } stranger;
    relay.opened(stranger);
    ByteWriter login;
    wire::write(login, wire::Login{wire::protocol, "1", "x", {{"id", "1"}, {"token", "bad"}}});
    relay.received(stranger, login.data());
    EXPECT_TRUE(stranger.isClosed);
    relay.closed(stranger);
}

TEST_F(RelayTest, WhoGivesOnlySignsOfLifeIsDroppedInTheEnd) {
    Client busy(relay, 1);
    auto beBusy = [&](int seconds) {
        for (int i = 0; i < seconds; ++i) {
            pass(1);
            relay.heard(busy);
        }
    };
    beBusy(25);
    EXPECT_FALSE(busy.isClosed);
    beBusy(15);
    EXPECT_TRUE(busy.isClosed);
}

TEST_F(RelayTest, WhoBreaksARuleIsDisconnected) {
    const std::vector<std::pair<const char*, std::function<void(Client&)>>> breaches = {
        {"another's name", [](Client& client) { client.say(wire::RemoveCalls{1, 0}); }},
        {"a long key in the lobby",
         [](Client& client) {
             client.say(wire::Leave());
             client.say(wire::Enter{wire::How::create, "new", 0, {.lobbyKeys = {std::string(1900, 'k')}}, {}, {}});
         }},
        {"another's properties", [](Client& client) { client.say(wire::Write{client.actor, 1, 1, {}}); }},
        {"another's slot", [](Client& client) { client.create(1001); }},
        {"a room object", [](Client& client) { client.create(1); }},
        {"an id twice", [](Client& client) { client.create(2001), client.create(2001); }},
        {"a second login", [](Client& client) { client.say(wire::Login()); }},
        {"no value", [](Client& client) { client.say(wire::Write{client.actor, client.actor, 1, {{"x", {99}}}}); }},
        {"too large a table",
         [](Client& client) { client.say(wire::Write{client.actor, client.actor, 1, properties({{"x", Bytes(20000)}})}); }},
        {"in and out without a pause",
         [](Client& client) {
             while (!client.isClosed) client.enter(wire::How::join), client.say(wire::Leave());
         }},
        {"too many arguments",
         [](Client& client) {
             client.say(wire::Call{client.actor, 0, wire::Target::all, 0, 1, "_x", packed({1, 2, 3, 4, 5, 6, 7, 8})});
         }},
        {"too many events",
         [](Client& client) {
             for (int i = 0; i < 6000; ++i) client.say(wire::Ping());
         }},
        {"too much to keep",
         [](Client& client) {
             for (int i = 0; i < 2001; ++i) client.call("_x", 1, wire::Target::allBuffered);
         }},
    };
    Client ann(relay, 1);
    ann.enter(wire::How::create);
    for (const auto& [what, breach] : breaches) {
        now += 10;
        ann.say(wire::Ping());
        Client bob(relay, 2);
        bob.enter(wire::How::join);
        ASSERT_FALSE(bob.isClosed) << what;
        breach(bob);
        EXPECT_TRUE(bob.isClosed) << what;
        EXPECT_EQ(bob.take<wire::Goodbye>().size(), 1u) << what;
    }
    EXPECT_FALSE(ann.isClosed);
    ann.say(wire::Write{1, 0, 1, properties({{"m", Bytes(200)}})});
    EXPECT_TRUE(ann.isClosed) << "too much for the lobby";
}
