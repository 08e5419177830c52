#include "game/progress/PackBox.h"

#include "engine/assets/Bundle.h"
#include "engine/base/Clock.h"
#include "engine/base/Json.h"
#include "engine/base/Settings.h"
#include "engine/scene/Template.h"
#include "game/core/Tess.h"
#include "game/platform/IPlatform.h"
#include "game/progress/CaseBox.h"
#include "game/progress/OfferBox.h"
#include "game/progress/ownedUpgrades.h"
#include "game/server/GameParamsScript.h"
#include "game/server/InventoryScript.h"
#include "game/server/NewThings.h"
#include "game/server/ServerScript.h"
#include "game/server/login.h"
#include "tests/scene/SceneTest.h"

#include <gmock/gmock.h>

using namespace tess;
using testing::ElementsAre;

namespace {

// Sells all packs but those that cost 13.
class PricingPlatform : public IPlatform {
    COMPONENT(PricingPlatform, IPlatform)

public:
    void Init(const Ref<Object>&, Name) override {}
    platformType platform() const override { return platformType::mobile; }
    std::optional<std::string> MoneyNameForPack(const PackInfo& pack) const override {
        return pack.price == 13 ? std::nullopt : std::optional(std::to_string(pack.price));
    }
};
void PricingPlatform::describe(Describe<PricingPlatform>&) {}

class PackBoxTest : public SceneTest {
protected:
    PackBoxTest() {
        Object& services = object("Services");
        services.add<ServerScript>();
        services.add<PricingPlatform>();
        copy(content_->load<Template>("data/Inventory"));
        copy(content_->load<Template>("data/Profile"));
        Tess::GPS->registerTime = DateTime::localNow();
    }
    ~PackBoxTest() override { PackBox::packs.clear(); }

    static std::vector<int> ids(const List<PackInfo>& packs) {
        std::vector<int> ids;
        for (const PackInfo& pack : packs) ids.push_back(pack.id);
        return ids;
    }
    static PackInfo pack(int id, int type, List<FastInventar> items, int price = 49) {
        return {id, type, price, "", List<int>(items.size(), 1), items};
    }

private:
    Asset<Bundle> content_ = Bundle::open(TESSORA_BINARIES "/content/base.bundle");
};

}

TEST_F(PackBoxTest, OnlyPacksThatAreWorthBuyingAreOffered) {
    using enum InventarType;
    const FastInventar rifle(weapons, 3), sniper(weapons, 5), runner(character, 2), look(characterSkin, 1), chest(items, 18);
    PackBox::packs = {pack(1, 0, {rifle, sniper}),
                      pack(2, PackInfo::starter, {chest, sniper}),
                      pack(3, 5, {rifle, sniper}),
                      pack(4, PackInfo::single, {chest}),
                      pack(5, PackInfo::starter, {chest, rifle}),
                      pack(6, 1, {runner}),
                      pack(7, 1, {look}),
                      pack(8, 1, {}),
                      pack(9, 1, {runner}, 13)};
    Tess::GPS->inventarWeapons[3] = 1;
    EXPECT_THAT(ids(PackBox::list(true)), ElementsAre(2, 3, 6, 7));
    EXPECT_THAT(ids(PackBox::list(false)), ElementsAre(2, 3, 4, 6, 7, 9));
    Tess::GPS->inventarWeapons[5] = 1;
    Tess::GPS->hasAppearance[1] = 1;
    EXPECT_THAT(ids(PackBox::list(true)), ElementsAre(6));
    EXPECT_EQ(PackBox::FindPackOfItem(chest).id, 4);
    EXPECT_EQ(PackBox::FindPackOfItem(rifle).id, 0);

    PackBox::packs = {pack(1, PackInfo::starter, {chest}), pack(2, PackInfo::starter, {runner, chest}),
                      pack(3, 1, {runner})};
    Tess::GPS->inventarWeapons[5] = 0;
    PackBox::packs[0].items.push_back(sniper);
    EXPECT_THAT(ids(PackBox::starterPacks()), ElementsAre(1));
}

TEST_F(PackBoxTest, RentedThingsAreUnlockedAndWonLikeOthers) {
    const FastInventar hospital(InventarType::spec, 1);
    EXPECT_EQ(ItemUnlock::codeOf(hospital), "s1");
    const NewThings won;
    CaseBox::take(hospital, "1");
    EXPECT_TRUE(Tess::GPS->hasSpecial(1));
    EXPECT_NEAR(Tess::GPS->inventarSpecItems[1], gameTime() + 86400, 2);
    const FastInventar grenade(InventarType::items, 1);
    CaseBox::take(grenade, "3");
    won.carry();
    for (const FastInventar& prize : {hospital, grenade}) EXPECT_TRUE(Tess::IS->fastInventar.contains(prize));
}

TEST_F(PackBoxTest, ARarityWithoutCardsGivesOneOfALowerRarity) {
    using enum cardsTypeRarity;
    auto& cards = Tess::IS->cardParams;
    std::erase_if(cards, [](const Asset<CardsParamObj>& card) { return card->rarityType == Legendary; });
    const int drawn = Tess::GPS->_srv_GetCard(0, 0);
    EXPECT_EQ((*std::ranges::find(cards, drawn, [](const Asset<CardsParamObj>& card) { return card->id; }))->rarityType,
              Rare);
}

TEST_F(PackBoxTest, StarterPacksEnd) {
    const PackInfo offer = pack(7, PackInfo::starter, {{InventarType::weapons, 5}});
    GameParamsScript& profile = *Tess::GPS;
    profile.duration = 3;
    const DateTime now = DateTime::localNow();
    struct {
        DateTime registered, earliest;
        bool isOpen;
    } cases[] = {{now.plusDays(-2.9), now.plusDays(-100), true},
                 {now.plusDays(-3.1), now.plusDays(-100), false},
                 {now.plusDays(-50), now.plusDays(-1), true},
                 {now.plusDays(-50), now.plusDays(-5), false}};
    for (const auto& one : cases) {
        profile.registerTime = one.registered;
        profile.dataStarterPakc = {one.earliest.year(), one.earliest.month(), one.earliest.day()};
        EXPECT_EQ(PackBox::ValidateStartePack(offer), one.isOpen) << one.registered.text() << " " << one.earliest.text();
    }
    profile.registerTime = now;
    PackBox::noteStarterBought(offer);
    EXPECT_FALSE(PackBox::ValidateStartePack(offer));
    settings().eraseAll();
}

TEST_F(PackBoxTest, TheLoginBringsPacksAndOffers) {
    auto reply = [](const std::string& offers) {
        applyLoginReply(protocol::loginReply(R"({"offer": )" + offers + "}", Tess::SS->phpSecret));
    };
    reply(R"([{"type": 1, "expire": "2000-01-01 12:00:00", "params": "w12=0.7,i3"}, {"type": 2, "expire": "2099-01-01",
              "params": "b1,b3"}, {"type": "3", "expire": "2099-01-01", "params": null}])");
    ASSERT_EQ(OfferBox::list().size(), 3u);
    EXPECT_LT(OfferBox::list()[0]->expireSeconds, 0);
    EXPECT_THAT(OfferBox::find<OfferBank>()->list, ElementsAre(1, 3));
    EXPECT_EQ(OfferBox::find<OfferDiscount>()->list[0], FastInventar(InventarType::weapons, 12));
    EXPECT_EQ(OfferBox::items[3], 0.5f);
    EXPECT_TRUE(OfferBox::special.empty()) << "without parameters it does nothing";
    reply(R"([{"type": 3, "expire": "2099-01-01", "params": ""}, {"type": 2, "expire": "soon", "params": "b5"}])");
    EXPECT_EQ(OfferBox::list().size(), 3u) << "a list with a mistake changes nothing";
    EXPECT_FALSE(OfferBox::bank.contains(5));
    reply("[]");
    EXPECT_TRUE(OfferBox::bank.empty());
}

TEST_F(PackBoxTest, WeaponsWaitForLevelsAndForEachOther) {
    auto& weapons = Tess::IS->weaponParams;
    weapons[3]->needLevel = 10;
    Tess::GPS->playerLevel = 9;
    EXPECT_FALSE(WeaponRang::needParamsUpgrade(3));
    Tess::GPS->playerLevel = 8;
    EXPECT_TRUE(WeaponRang::needParamsUpgrade(3));
    EXPECT_TRUE(WeaponRang::needUnlock(15)) << "another one of its group";
    Tess::GPS->weaponUnlock.set(3, true);
    weapons[13]->needLevel = 0;
    EXPECT_FALSE(WeaponRang::needUnlock(15));

    const int hidden = 3;
    EXPECT_EQ(WeaponSkins::Count(8), 0);
    Tess::GPS->weaponsSkin[hidden] = 1;
    EXPECT_THAT(WeaponSkins::select(8, true), ElementsAre(-1, hidden));
    weapons[3]->AccuracyArray = {0};
    EXPECT_LT(WeaponUpgrade::getUpgradeValue(3)[1], 1000);
}
