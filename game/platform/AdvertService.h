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

// The gate in front of the adverts: not too many, and those that nobody asked for never for players who have paid.
class AdvertService {
public:
    static constexpr const char *skippable = "video", *rewarded = "rewardedVideo";
    static inline AdvertNetwork* network = nullptr;    // none where there is no such service

    static bool isReady(const std::string& advert) { return network && network->isReady(advert); }
    static bool IsTime();
    // Intervals are seconds until the next one that nobody asked for.
    static void PlaySkip(float interval) { Play(skippable, interval); }
    static void Play(const std::string& advert, float interval);
    static void Show(const std::string& advert, float interval, AdvertCallback done);    // for a player who asks for it

private:
    static inline float nextTime_ = 0;
};

}
