#include "bench/Fight.h"

#include "engine/assets/Bundle.h"
#include "engine/net/Realtime.h"
#include "engine/scene/World.h"
#include "game/client/ObjectsHolderScript.h"
#include "game/core/Tess.h"
#include "game/core/networkTemplates.h"
#include "game/core/packs.h"
#include "game/player/PlayerScript.h"
#include "game/rules/Battle.h"
#include "game/server/ResourceManager.h"

namespace tess::bench {

namespace {

Asset<Bundle> open(std::string name) {
    std::ranges::transform(name, name.begin(), [](unsigned char letter) { return std::tolower(letter); });
    return Bundle::open(offscreenGame().content + "/" + name + ".bundle");
}

}

Object& addRoot(GameType type) {
    Object& root = world().place(std::make_unique<Object>("Root"));
    auto& client = root.add<ObjectsHolderScript>();
    client.tempMap = make<TempMap>();
    client.tempMap->GameType = type;
    client.transportKinds = {{"Car", GORef("network/Vehicle_Car")}};
    return root;
}

Fight::Fight(std::function<std::unique_ptr<Connection>(const RelayAddress&)> connector, const std::string& map,
             GameType type)
    : app(offscreenGame()), map_(open(map)) {
    addRoot(type);
    for (const char* data : {"data/Inventory", "data/Profile"}) copy(findAsset<Template>(data));
    for (int pack = 3; pack <= 6; ++pack) {
        packs_.push_back(open("assets" + std::to_string(pack)));
        copy(packs_.back()->load<Template>("packs/Assets" + std::to_string(pack)));
    }
    addNetworkTemplate(Tess::ASS5->playerModel);
    addNetworkTemplate(findAsset<Template>("network/NetworkObject"));
    Tess::RM().loadWeapons();    // as the loading screen does
    world().load(map);
    app.frame(0);

    realtime().templates = findNetworkTemplate;
    if (connector)
        join(std::move(connector));
    else
        playAlone();
    Tess::OH->BeginLoading();    // until the battle begins
    world().add("HUDMob");
    for (int frame = 0; !Tess::BCS || !Tess::BCS->ps; ++frame) {
        if (frame == 3600) throw std::runtime_error("no avatar: is the recording too old? --record-fight makes a new one");
        app.frame(1 / 60.0);
    }
}

void Fight::playAlone() {
    realtime().setOfflineMode(true);
    realtime().createRoom("fight", {});
}

void Fight::join(std::function<std::unique_ptr<Connection>(const RelayAddress&)> connector) {
    Realtime& network = realtime();
    network.connector = std::move(connector);
    network.connect("bench");
    auto waitFor = [&](Realtime::State state) {
        while (network.state() != state) {
            if (network.state() == Realtime::State::disconnected) throw std::runtime_error("no battle to join");
            app.frame(0.001);
        }
    };
    waitFor(Realtime::State::inLobby);
    network.joinOrCreateRoom("fight", {});
    waitFor(Realtime::State::inRoom);
}

}
