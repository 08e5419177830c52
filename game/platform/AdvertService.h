#pragma once

#include <functional>
#include <string>

namespace tess {

enum class AdvertResult { failed = 0, skipped = 1, finished = 2 };
using AdvertCallback = std::function<void(AdvertResult result)>;

// A network that shows adverts, each by its name.
class AdvertNetwork {
public:
    virtual ~AdvertNetwork() = default;
    virtual bool isReady(const std::string& advert) const = 0;
    virtual void show(const std::string& advert, AdvertCallback done) = 0;
};

// Limits the adverts. Players who have paid see only the ones that they ask for.
class AdvertService {
public:
    static constexpr const char *skippable = "video", *rewarded = "rewardedVideo";
    static inline AdvertNetwork* network = nullptr;    // null on platforms without adverts

    static bool isReady(const std::string& advert) { return network && network->isReady(advert); }
    static bool IsTime();
    // `interval` is the least number of seconds since the last advert that the player hasn't asked for.
    static void PlaySkip(float interval) { Play(skippable, interval); }
    static void Play(const std::string& advert, float interval);
    static void Show(const std::string& advert, float interval, AdvertCallback done);    // the player has asked for it

private:
    static inline float nextTime_ = 0;
};

}
