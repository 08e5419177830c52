#include "samples/MeetingPlace.h"

#include "engine/assets/Bundle.h"
#include "engine/base/Random.h"
#include "samples/account.h"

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

Routine MeetingPlace::logIn() {
    Transfer reply = signIn(newGuest());
    co_await reply;
    realtime().credentials = credentialsIn(reply);
    if (realtime().credentials.empty())
        meetAlone();
    else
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
