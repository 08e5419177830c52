#pragma once

#include <string>

namespace tess {

// A network that shows adverts, each by its name.
class AdvertNetwork {
public:
    virtual ~AdvertNetwork() = default;
    virtual bool isReady(const std::string& advert) const = 0;
    virtual void show(const std::string& advert) = 0;
};

// The gate in front of the adverts: not too many, and none for players who have ever paid.
class AdvertService {
public:
    static inline AdvertNetwork* network = nullptr;    // none where there is no such service
    static void PlaySkip(float interval);              // one that can be skipped; seconds until the next

private:
    static inline float nextTime_ = 0;
};

}
