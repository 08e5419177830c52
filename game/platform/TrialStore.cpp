#include "game/platform/TrialStore.h"

#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/base/format.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/platform/AdvertService.h"
#include "game/server/ServerScript.h"
#include "game/server/login.h"
#include "game/ui/SystemMessages.h"
#include "game/ui/Tes2UI.h"

#include <algorithm>

namespace tess {

namespace {

// Shows a message in place of an advert.
class TrialAdverts final : public AdvertNetwork {
public:
    bool isReady(const std::string& advert) const override { return advert == AdvertService::rewarded; }
    void show(const std::string&, AdvertCallback done) override {
        Tes2UI::MessageBox(Localize::trial_advert, [done = std::move(done)] {
            if (done) done(AdvertResult::finished);
        });
    }
};

}

void TrialStore::start(std::function<void()> ready, std::function<void(const std::string& product)> paid) {
    paid_ = std::move(paid);
    Tess::SS->Request(requests::tellStore(), {owner_, [this, ready = std::move(ready)](const std::string& answer) {
                                                  static TrialAdverts adverts;
                                                  prices_.clear();
                                                  if (answer != "0") {
                                                      const Json shop = Json::parse(answer);
                                                      for (const auto& [product, price] : shop["prices"].members())
                                                          prices_[product] = price.text();
                                                      AdvertService::network = &adverts;
                                                      owner_.startRoutine(lookForPayments());
                                                  }
                                                  ready();
                                              }});
}

std::optional<std::string> TrialStore::price(const std::string& product) const {
    const auto found = prices_.find(product);
    const bool isSold = std::ranges::find(products_, product) != products_.end();
    return !isSold || found == prices_.end() ? std::nullopt : std::optional(found->second);
}

// On a slow line the button can be pressed again before the answer has come.
void TrialStore::buy(const std::string& product) {
    if (ordered_.contains(product)) return SystemMessages::tellInMenu(Localize::T("Your payment is under way"));
    const std::optional<std::string> price = this->price(product);
    if (price) Tes2UI::MessageBox(formatText(Localize::trial_purchase, *price), [this, product] { order(product); });
}

void TrialStore::order(const std::string& product) {
    if (!ordered_.emplace(product, false).second) return;
    Tess::SS->Request(requests::buyInStore(product),
                      {owner_, [this, product](const std::string& answer) {
                           ordered_[product] = true;
                           if (answer == "1") return void(owner_.startRoutine(lookForPayments()));
                           ordered_.erase(product);
                           logInfo("Purchase failed: " + product);
                           const bool isHis = answer == "2";
                           Tes2UI::MessageBox(isHis ? Localize::T("You have paid for this already")
                                                    : Localize::payment_refused);
                           if (!isHis) return;
                           refreshProfile();    // the player may have got it in another client
                           owner_.startRoutine(lookForPayments());
                       }});
}

// The server may book a payment late, even in the next run.
Routine TrialStore::lookForPayments() {
    isAwaited_ = true;
    for (float pause = 0.5f; isAwaited_; pause = std::min(pause * 2, 30.0f)) {
        Tess::SS->Request(requests::tellPayments(), {owner_, [this](const std::string& list) { takePayments(list); }});
        co_await realSeconds(pause);
    }
}

void TrialStore::takePayments(const std::string& answer) {
    const Json payments = Json::parse(answer);
    std::erase_if(ordered_, [](const auto& order) { return order.second; });
    isAwaited_ = payments["more"].as<bool>();
    const bool wasTold = std::exchange(tellsWaiting_, isAwaited_);
    if (isAwaited_ && !wasTold) SystemMessages::tellInMenu(Localize::T("Your payment is under way"));
    for (const Json& payment : payments["paid"]) {
        const std::string order = payment[0].text(), product = payment[1].text();
        if (!seen_.insert(order).second) continue;    // the server repeats an order until it gets finishPayment
        paid_(product);
        Tess::SS->Request(requests::finishPayment(order));
    }
}

}
