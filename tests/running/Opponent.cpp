#include "tests/running/Opponent.h"

#include "engine/net/HttpClient.h"
#include "engine/scene/Template.h"
#include "tests/services/Player.h"

#include <limits>
#include <thread>

namespace tess {

namespace {

// Streams values of any kind under the name of whatever template it was made from.
class Babbler : public Component, public Streamed {
    COMPONENT(Babbler, Component)

public:
    std::function<Value()> anything;
    void stream(ViewStream& stream, const CallInfo&) override {
        if (!stream.isWriting() || !anything) return;
        for (int i = 0; i < 12; ++i) stream.write(anything());
    }
};
void Babbler::describe(Describe<Babbler>&) {}

Asset<Template> anyTemplate(const std::string& name) {
    auto root = std::make_unique<Object>(name);
    root->add<NetworkView>();
    root->add<Babbler>();
    return make<Template>(std::move(root));
}

// Only the network may see the kinds of a remote method's arguments, so this test picks the lock.
const std::vector<uint8_t>& kindsOf(const Method& method);
std::vector<Name> receiversOf(const Type& type);
template<auto Kinds, auto Remotes>
struct Lock {
    friend const std::vector<uint8_t>& kindsOf(const Method& method) { return method.*Kinds; }
    friend std::vector<Name> receiversOf(const Type& type) { return (type.*Remotes).names(); }
};
template struct Lock<&Method::kinds_, &Type::remotes_>;

std::vector<const Method*> receivers() {
    std::vector<const Method*> found;
    for (const Type* type : Type::all()) {
        for (Name name : receiversOf(*type)) found.push_back(type->remote(name));
    }
    return found;
}

}

Opponent::Opponent(const ServerProcess& server) {
    HttpClient http;
    Player player;
    Transfer login = http.post(server.address(protocol::scriptPath), player.loginForm(),
                               {.headers = {{std::string(protocol::keyHeader), protocol::newKey()}}});
    while (!login.finished()) http.poll(0.05f);
    player.readLogin(login.text());
    realtime_.address.url = "ws" + server.address(protocol::realtimePath).substr(4);
    realtime_.credentials = {{"id", std::to_string(player.id)}, {"token", player.token}};
    realtime_.templates = anyTemplate;
    enterAnyRoom("1.0m");
}

void Opponent::enterAnyRoom(const std::string& version) {
    realtime_.connect(version);
    for (int tries = 0; tries < 500 && !realtime_.room(); ++tries) {
        if (auto* rooms = realtime_.roomList(); rooms && !rooms->empty() && tries % 50 == 0)
            realtime_.joinRoom(rooms->front().name);
        realtime_.dispatch();
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    }
    if (!realtime_.room()) throw std::runtime_error("the opponent gets into no room");
}

void Opponent::attack(double seconds) {
    for (double end = steadyTime() + seconds; steadyTime() < end && isConnected();) {
        for (int i = 0; i < 5; ++i) act();
        realtime_.dispatch();
        world_.removeDestroyed();
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    }
}

void Opponent::act() {
    static const std::vector<const Method*> methods = receivers();
    std::vector<Ref<NetworkView>> views;
    for (const Ref<NetworkView>& view : world_.all<NetworkView>(true)) {
        if (!view->object().markedForRemoval()) views.push_back(view);
    }
    auto position = [&] { return anything(Value::Kind::vector).as<Vector3>(); };
    switch (random_() % 20) {
    case 0:
        realtime_.player().set(
            properties({"@name", "@team", "@select_char", "@skin", "@clothes", "@person", "@frags", "@hp", "@Mhp", "@cr",
                        "@Inv", "@sp", "@score", "t", "l", "r0", "clan", "@lvl", "@clvl"}));
        return;
    case 1:
        realtime_.room()->set(properties({"state", "timer", "round", "srt", "counter", "s", "t", "cp", "wave", "nextwave",
                                          "time", "mcfg", "spectator", "bot@1001", "bot@2001"}));
        return;
    case 2: {
        if (views.size() > 60) return realtime_.destroyOwn();
        constexpr const char* templates[] = {"NetworkObject", "Grenade_Frag", "WeaponDrop", "HUDMob", "Player", "Bot"};
        const size_t choices = std::size(templates) - (hasAvatars ? 0 : 2);
        Ref<Object> made = realtime_.create(templates[random_() % choices], position(), noRotation, anything());
        if (made) made->get<Babbler>()->anything = [this] { return anything(); };
        return;
    }
    default: break;
    }
    if (views.empty() || methods.empty()) return;
    const Method& method = *methods[++calls_ % methods.size()];
    std::vector<Value> values;
    for (uint8_t kind : kindsOf(method)) {
        bool isAny = kind > static_cast<uint8_t>(Value::Kind::intMap);
        values.push_back(isAny ? anything() : anything(static_cast<Value::Kind>(kind)));
    }
    values.resize(wire::mostArguments);
    if (random_() % 2) std::erase_if(views, [](const Ref<NetworkView>& view) { return view->isMine(); });
    if (views.empty()) return;
    NetworkView& view = *views[random_() % views.size()];
    // The number of arguments is part of the call's form.
    auto call = [&]<size_t... i>(std::index_sequence<i...>) { view.call(method.name, To::others, values[i]...); };
    switch (kindsOf(method).size()) {
    case 0: return call(std::make_index_sequence<0>());
    case 1: return call(std::make_index_sequence<1>());
    case 2: return call(std::make_index_sequence<2>());
    case 3: return call(std::make_index_sequence<3>());
    case 4: return call(std::make_index_sequence<4>());
    case 5: return call(std::make_index_sequence<5>());
    case 6: return call(std::make_index_sequence<6>());
    default: return call(std::make_index_sequence<7>());
    }
}

Table Opponent::properties(std::initializer_list<const char*> keys) {
    Table table;
    for (const char* key : keys) {
        if (random_() % 4 == 0) table.set(key, anything());
    }
    return table;
}

Value Opponent::anything(Value::Kind kind) {
    auto pick = [&](auto... values) {
        const std::common_type_t<decltype(values)...> all[] = {values...};
        return all[random_() % std::size(all)];
    };
    auto whole = [&]<class T>(T) {
        using Limits = std::numeric_limits<T>;
        auto views = world_.all<NetworkView>(true);
        if (random_() % 3 == 0 && !views.empty()) return static_cast<T>(views[random_() % views.size()]->id);
        return pick(T(0), T(1), T(2), T(3), T(-1), T(7), T(100), T(1001), T(2001), Limits::max(), Limits::min());
    };
    auto real = [&] { return pick(0.f, 1.f, -1.f, 0.01f, 1e9f, 3e38f, -3e38f, NAN, INFINITY, 1e-40f); };
    switch (kind) {
    case Value::Kind::boolean: return random_() % 2 == 0;
    case Value::Kind::byte: return static_cast<uint8_t>(random_());
    case Value::Kind::int16: return whole(int16_t());
    case Value::Kind::int32: return whole(int32_t());
    case Value::Kind::int64: return whole(int64_t());
    case Value::Kind::float32: return real();
    case Value::Kind::float64: return static_cast<double>(real());
    case Value::Kind::text: {
        std::string text =
            pick("", "BombPlanted", "mob@1", "[FF0000]", "a\nb", "\xFF\xFE", "-1", "99999999999;;5", "Player");
        return random_() % 8 ? text : std::string(2000, 'W');
    }
    case Value::Kind::bytes: return Bytes(random_() % 60, static_cast<uint8_t>(random_()));
    case Value::Kind::vector:
        return Vector3(pick(0.f, 10.f, -1000.f, 9e8f), pick(0.f, 5.f, -1000.f, 9e8f), pick(0.f, 10.f, -9e8f));
    case Value::Kind::quaternion: return noRotation;
    case Value::Kind::handle: {
        auto views = world_.all<NetworkView>(true);
        return views.empty() ? Value(Ref<NetworkView>()) : Value(views[random_() % views.size()]);
    }
    case Value::Kind::ints: return std::vector<int32_t>(random_() % 9, whole(int32_t()));
    case Value::Kind::texts: return std::vector<std::string>(random_() % 9, "x");
    case Value::Kind::list: return std::vector<Value>{whole(int32_t()), "x"};
    case Value::Kind::table: return Table{{"@name", whole(int32_t())}, {"@team", real()}};
    case Value::Kind::intMap: return std::map<int32_t, int32_t>{{whole(int32_t()), 1}};
    default: return {};
    }
}

}
