#include "bench/Bench.h"
#include "bench/Game.h"
#include "engine/assets/Bundle.h"
#include "engine/base/Log.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/drawing.h"
#include "engine/input/feed.h"
#include "engine/net/Realtime.h"
#include "engine/scene/World.h"
#include "game/battle/BattleControllerScript.h"
#include "game/core/ObjectsHolderScript.h"
#include "game/core/Tess.h"
#include "game/core/networkTemplates.h"
#include "game/core/packs.h"
#include "game/player/PlayerScript.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <cmath>
#include <filesystem>
#include <fstream>

using namespace tess;
using namespace tess::bench;

namespace {

constexpr float frameSeconds = 1 / 60.f;
constexpr Vector3 middle{31, 7.5f, 47};

// Twelve avatars in Yard who run in a circle on the street and fire all the time: the own one and eleven copies.
class Crowd {
public:
    Crowd() : app(offscreenGame()), map_(open("yard")) {
        world().place(std::make_unique<Object>("Root")).add<ObjectsHolderScript>().tempMap = make<TempMap>();
        Tess::OH->tempMap->GameType = GameType::shooter;
        for (const char* data : {"data/Inventory", "data/Profile"}) copy(findAsset<Template>(data));
        for (int pack = 3; pack <= 6; ++pack) {
            packs_.push_back(open("assets" + std::to_string(pack)));
            copy(packs_.back()->load<Template>("packs/Assets" + std::to_string(pack)));
        }
        addNetworkTemplate(Tess::ASS5->playerModel);
        addNetworkTemplate(findAsset<Template>("network/NetworkObject"));
        realtime().templates = findNetworkTemplate;
        realtime().setOfflineMode(true);
        realtime().createRoom("bench", {});
        world().load("Yard");
        world().add("HUDMob");
        for (int i = 0; i < 60; ++i) app.frame(frameSeconds);
        for (int i = 0; i < 11; ++i) {
            Ref<PlayerScript> copy =
                realtime().create("Player", placeOf(i), noRotation, std::vector<Value>{0, Table()})->get<PlayerScript>();
            others_.push_back(copy);
        }
        app.frame(frameSeconds);
        constexpr int weapons[] = {3, 13, 1, 2, 4};
        for (size_t i = 0; i < others_.size(); ++i) others_[i]->ChangeWeapon(weapons[i % std::size(weapons)], -1);
        Tess::BCS->ps->ChangeWeapon(4, -1);
        Tess::BCS->ps->Teleport(middle - forward * 9.f + up);
        input::feed::key(Key::Mouse0, true);
    }

    // Milliseconds of the middle frame.
    double run(float seconds, bool draws) {
        std::vector<double> times;
        for (float end = now_ + seconds; now_ < end; now_ += frameSeconds) {
            for (size_t i = 0; i < others_.size(); ++i) lead(*others_[i], static_cast<int>(i));
            Tess::BCS->ps->rotationX = 20 * std::sin(now_);
            if (!draws) {
                for (const Ref<Camera>& camera : world().all<Camera>()) camera->setEnabled(false);
            }
            auto start = std::chrono::steady_clock::now();
            app.frame(frameSeconds);
            if (draws) glFinish();
            times.push_back(std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count());
        }
        std::nth_element(times.begin(), times.begin() + static_cast<long>(times.size() / 2), times.end());
        return times[times.size() / 2];
    }

    App app;

private:
    Vector3 placeOf(int avatar) const {
        float angle = now_ * 0.5f + static_cast<float>(avatar) * 0.57f;
        return middle + Vector3(4 * std::cos(angle), 0, 5 * std::sin(angle));
    }
    // What the stream would tell of it.
    void lead(PlayerScript& avatar, int number) {
        const Vector3 before = avatar.correctPlayerPos;
        avatar.correctPlayerPos = placeOf(number);
        avatar.correctPlayerRot = lookRotation(middle - avatar.correctPlayerPos);
        avatar.moveDir = glm::inverse(avatar.correctPlayerRot) * ((avatar.correctPlayerPos - before) / frameSeconds);
        avatar.lastUpdateTime = gameTime();
        avatar.type().remote("_CreateShotMin")->call(avatar, {}, CallInfo{});
    }
    static Asset<Bundle> open(const std::string& name) { return Bundle::open(offscreenGame().content + "/" + name + ".bundle"); }

    Asset<Bundle> map_;
    std::vector<Asset<Bundle>> packs_;
    std::vector<Ref<PlayerScript>> others_;
    float now_ = 0;
};

const Bench drawn("twelve avatars fire in Yard, with drawing", [] {
    setLogEcho(LogEcho::problems);
    setQualityLevel(0);
    Crowd crowd;
    crowd.run(10, true);
    const size_t objects = world().objectCount();
    double frame = crowd.run(10, true);
    if (world().objectCount() > objects * 11 / 10) logError("objects are made for each shot");
    Bytes picture = captureScreen();
    std::ofstream("build/bench-fight.png", std::ios::binary)
        .write(reinterpret_cast<const char*>(picture.data()), std::streamsize(picture.size()));
    return Row{frame, "ms", 18};
});

const Bench played("twelve avatars fire in Yard, without", [] {
    setLogEcho(LogEcho::problems);
    Crowd crowd;
    crowd.run(5, false);
    return Row{crowd.run(10, false), "ms", 3};
});

}
