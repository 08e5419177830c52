#include "samples/MeetingPlace.h"

#include "engine/assets/Bundle.h"
#include "engine/base/Json.h"
#include "engine/base/Random.h"
#include "engine/net/HttpClient.h"
#include "services/gameserver/protocol.h"

namespace tess::samples {

namespace {

const char* const names[] = {"Fox", "Owl", "Bear", "Lynx", "Wolf", "Hare", "Crow", "Elk"};

}

void MeetingPlace::describe(Describe<MeetingPlace>& place) { place.field("guest", &MeetingPlace::guest); }

void MeetingPlace::start() {
    realtime().listeners.add(*this);
    realtime().templates = [](const std::string& name) { return findAsset<Template>(name); };
    realtime().player().properties.set("name", names[randomInt(0, std::size(names))]);
    startRoutine(logIn());
}

// The relay lets in whom the game server knows.
Routine MeetingPlace::logIn() {
    protocol::Fields fields{{"b", std::to_string(protocol::build)},
                            {"requestCode", "1"},
                            {"secret", toHex(randomBytes(16))},
                            {"uid", "mob@" + toHex(randomBytes(16))},
                            {"v", std::string(protocol::version)}};
    Form form;
    for (const auto& [name, text] : fields) form.add(name, text);
    form.add("sig", protocol::signature(fields, protocol::signingKey()));
    std::string server = "http" + realtime().address.url.substr(2);
    server.resize(server.size() - protocol::realtimePath.size());
    Transfer reply = http().post(server + std::string(protocol::scriptPath), form,
                                 {.headers = {{std::string(protocol::keyHeader), protocol::newKey()}}});
    co_await reply;
    if (!reply.ok() || reply.data().size() < 36) {
        meetAlone();
        co_return;
    }
    std::string text = reply.text();
    Json account = Json::parse(std::string_view(text).substr(4, text.size() - 36));
    realtime().credentials = {{"id", account["id"].text()}, {"token", account["token"].text()}};
    realtime().connect("samples");
}

void MeetingPlace::connected() {
    if (!rejoining_) realtime().joinOrCreateRoom("the square", {});
}

void MeetingPlace::roomJoined() {
    // After a lost connection the old figure comes back by itself.
    if (!std::exchange(rejoining_, false))
        realtime().create(guest, {randomFloat(-3, 3), 0, randomFloat(-3, 3)},
                          rotationFromAngles({0, randomFloat(0, 360), 0}));
}

void MeetingPlace::disconnected() {
    rejoining_ = realtime().reconnectAndRejoin();
    if (!rejoining_) meetAlone();
}

void MeetingPlace::meetAlone() {
    realtime().setOfflineMode(true);
    realtime().createRoom("the square", {});
}

}
