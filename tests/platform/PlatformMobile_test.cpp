/*
 * Runs the mobile platform against a fake VK service and a fake store that answer within the call,
 * so a test can check the result on its next line without waiting for frames. The platform owns
 * the fakes, while the tests keep a pointer or reference to script them. Replies to the game
 * travel by method name: a test hands over an object and a name, and a small component on that
 * object records what arrived. Saved settings are wiped before and after each test, because a
 * sign-in is remembered there.
 */
#include "game/platform/PlatformMobile.h"

#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/base/Settings.h"
#include "game/client/ObjectsHolderScript.h"
#include "game/core/Tess.h"
#include "game/progress/OfferBox.h"
#include "game/server/GameParamsScript.h"
#include "game/server/InventoryScript.h"
#include "game/server/ServerScript.h"
#include "tests/scene/SceneTest.h"

using namespace tess;

namespace {

class SignInTarget : public Component {
    COMPONENT(SignInTarget, Component)

public:
    int signIns = 0;
    std::string friends;

private:
    void signedIn() { ++signIns; }
    void gotFriends(const List<Asset<FriendRecord>>& list) {
        for (const auto& one : list) friends += one->uid + " " + one->name + "; ";
    }
};
// The platform finds these methods by name, so the names must match the strings that the tests
// pass to it.
void SignInTarget::describe(Describe<SignInTarget>& listener) {
    listener.method("signedIn", &SignInTarget::signedIn).method("gotFriends", &SignInTarget::gotFriends);
}

class TestVk : public VkService {
public:
    ServiceIdentity identity{"77", "token", 3600};
    std::map<std::string, std::string> answers;    // by the method
    bool signedOut = false;

    void signIn(Answer answer) override { answer(&identity); }
    void signOut() override { signedOut = true; }
    // The method is the text before '?': "users.get?x=1" looks up "users.get", and a query without
    // '?' is taken whole. A method with no prepared answer gives a null response and an error
    // text. The response is a local, so it can be read only until answer returns.
    void call(const std::string& query, ApiAnswer answer) override {
        const std::string method = query.substr(0, query.find('?'));
        if (!answers.contains(method)) return answer(nullptr, "no " + method);
        const Json response = Json::parse(answers[method]);
        answer(&response, "");
    }
    void share(const std::string&, const std::string&, std::function<void()> answered) override { answered(); }
};

class PlatformMobileTest : public SceneTest {
protected:
    PlatformMobileTest() {
        setLogEcho(LogEcho::nothing);
        settings().eraseAll();
        object("Root").add<ObjectsHolderScript>().setEnabled(false);
        auto service = std::make_unique<TestVk>();
        // The pointer is taken before the service moves to the platform, and is good for as long
        // as the platform keeps that service.
        vk = service.get();
        platform.vk = std::move(service);
    }
    ~PlatformMobileTest() override { settings().eraseAll(); }

    SignInTarget& listener = object("Loader").add<SignInTarget>();
    PlatformMobile& platform = object("Platform").add<PlatformMobile>();
    TestVk* vk;
};

}

TEST_F(PlatformMobileTest, AGuestKeepsHisIdentityOnADevice) {
    platform.InitAsGuest(listener.owner(), "signedIn");
    const std::string uid = platform.playerUID, secret = platform.secret;
    EXPECT_TRUE(uid.starts_with("mob@"));
    EXPECT_EQ(uid.size(), 4 + 32);
    EXPECT_FALSE(secret.empty());
    // A second sign-in finds the saved identity instead of making a new one, but is still
    // reported, which makes two calls in all.
    platform.InitAsGuest(listener.owner(), "signedIn");
    EXPECT_EQ(platform.playerUID, uid);
    EXPECT_EQ(platform.secret, secret);
    EXPECT_EQ(listener.signIns, 2);
    EXPECT_EQ(settings().getText(PlatformMobile::signInKey), "mob");
    EXPECT_TRUE(platform.isQuestDone());
    EXPECT_FALSE(platform.canInviteFriends());
    EXPECT_FALSE(platform.playerInfo);
}

TEST_F(PlatformMobileTest, ASignInThatFailsOrEndsSoonIsForgotten) {
    settings().set(PlatformMobile::signInKey, std::string("gpg"));
    platform.InitAsPlatformSpecific(listener.owner(), "signedIn");    // not there
    EXPECT_EQ(settings().getText(PlatformMobile::signInKey, "none"), "");
    // The fake normally grants 3600 seconds. With 60 left the identity is turned down and the
    // listener isn't called, so signIns is still 0 after both attempts.
    vk->identity.secondsLeft = 60;
    platform.InitAsVK(listener.owner(), "signedIn");
    EXPECT_EQ(listener.signIns, 0);
    EXPECT_EQ(platform.playerUID, "");
}

TEST_F(PlatformMobileTest, PlayersOfVkBringTheirFriends) {
    // Both answers are set before signing in, since the player's own name is already expected once
    // InitAsVK returns.
    vk->answers["users.get"] = R"([{"id": 77, "first_name": "Ann", "last_name": "Lee"}])";
    vk->answers["apps.getFriendsList"] = R"({"items": [{"id": 5, "first_name": "Bob", "last_name": "Ray"},
                                                       {"id": 6, "first_name": "Cid", "last_name": "Fox"}]})";
    platform.InitAsVK(listener.owner(), "signedIn");
    EXPECT_EQ(platform.playerUID, "77");
    EXPECT_EQ(platform.secret, "token");
    EXPECT_EQ(platform.playerInfo->name, "Ann Lee");
    EXPECT_EQ(settings().getText(PlatformMobile::signInKey), "vk");
    platform.FillFriendsRating(listener.object(), "gotFriends");
    EXPECT_EQ(listener.friends, "5 Bob Ray; 6 Cid Fox; ");
    EXPECT_EQ(platform.getMissions().size(), 4);
    EXPECT_FALSE(platform.isQuestDone());
    platform.Logout();
    EXPECT_TRUE(vk->signedOut);
}

// A listed device takes its level from the list, so "Slow One" gets 0 although the last argument
// offers 1. The second argument can still lower it: "Fast One" is listed with 2, but gets 1 at
// 512. A name that isn't listed, or an empty one, falls back to the last argument.
TEST_F(PlatformMobileTest, ADeviceDecidesOnItsFirstQuality) {
    const std::string list = "Slow One=0\nFast One=2\n";
    EXPECT_EQ(PlatformMobile::qualityFor("Slow One", 4096, list, 1), 0);
    EXPECT_EQ(PlatformMobile::qualityFor("Fast One", 512, list, 2), 1);
    EXPECT_EQ(PlatformMobile::qualityFor("Another", 4096, list, 2), 2);
    EXPECT_EQ(PlatformMobile::qualityFor("", 4096, list, 2), 2);
}

namespace {

// A store that has got some orders, and is asked to deliver them in any order.
class TestStore : public Store {
public:
    // The callback is stored before ready runs, so payments can be delivered from then on. Nothing
    // is paid by buy, which only notes the order; the test decides when and in what order to call
    // pay.
    void start(std::function<void()> ready, std::function<void(const std::string&)> whenPaid) override {
        pay = std::move(whenPaid);
        ready();
    }
    void setProducts(const std::vector<std::string>& list) override { products = list; }
    std::optional<std::string> price(const std::string& product) const override { return "$ " + product; }
    void buy(const std::string& product) override { orders.push_back(product); }

    std::vector<std::string> orders, products;
    std::function<void(const std::string&)> pay;
};

class Buyer : public Component {
    COMPONENT(Buyer, Component)

public:
    std::string heard;
    void PaymentAnswer() { heard += "coins "; }
    void BuyVIPDone() { heard += "VIP "; }
    void PackAnswer() { heard += "pack "; }
};
void Buyer::describe(Describe<Buyer>& buyer) {
    buyer.method("PaymentAnswer", &Buyer::PaymentAnswer)
        .method("BuyVIPDone", &Buyer::BuyVIPDone)
        .method("PackAnswer", &Buyer::PackAnswer);
}

}

TEST_F(PlatformMobileTest, EachPaymentReachesWhoAskedForIt) {
    object("Server").add<ServerScript>();
    object("Profile").add<GameParamsScript>();
    object("Inventory").add<InventoryScript>().setEnabled(false);
    // The third buyer sits on the inventory's own object, to hear the payments that nobody is
    // waiting for.
    Buyer &ann = object("Ann").add<Buyer>(), &bob = object("Bob").add<Buyer>(), &inventory = Tess::IS->owner()->add<Buyer>();
    // The second number names the product: entry 1 becomes "700.gold.coins", or "700.gold.offer"
    // while the bank has an offer for it.
    Tess::GPS->exchangeSpec[0] = {29, 300, 0, 300};
    Tess::GPS->exchangeSpec[1] = {59, 700, 50, 1500};
    OfferBox::bank[1] = 1;
    auto owned = std::make_unique<TestStore>();
    TestStore& store = *owned;
    platform.store = std::move(owned);
    platform.InitPayments();
    EXPECT_EQ(store.products[1], "700.gold.offer");
    OfferBox::bank.erase(1);
    EXPECT_EQ(platform.MoneyValueStr(1), "$ 700.gold.coins");
    EXPECT_EQ(store.products[1], "700.gold.coins") << "the store hears of a changed list before it is asked for a price";

    platform.ShowPayment(0, ann.owner(), "PaymentAnswer");
    platform.BuyVIP(2, bob.owner(), "BuyVIPDone");
    EXPECT_EQ(store.orders, (std::vector<std::string>{"300.gold.coins", "2.vip"}));
    // Paid in the reverse of the order asked, so each answer has to be matched by its product and
    // not by its turn.
    store.pay("2.vip");
    store.pay("300.gold.coins");
    EXPECT_EQ(ann.heard, "coins ");
    EXPECT_EQ(bob.heard, "VIP ");
    // Ann's request was already answered, so a second payment for the same coins goes to the
    // inventory, as do products nobody ordered. All five payments count in playerVoices: two asked
    // for and three late.
    for (const char* late : {"7.pack", "1.vip", "300.gold.coins"}) store.pay(late);    // from an earlier run
    EXPECT_EQ(inventory.heard, "pack VIP coins ");
    EXPECT_EQ(Tess::GPS->playerVoices, 5);
}
