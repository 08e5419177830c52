#include "engine/assets/Bundle.h"
#include "engine/assets/TextAsset.h"
#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/base/Settings.h"
#include "engine/base/WallClock.h"
#include "engine/base/format.h"
#include "engine/graphics/RenderTexture.h"
#include "engine/graphics/Screen.h"
#include "engine/ui/Panel.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/UiRoot.h"
#include "engine/ui/Zoom.h"
#include "engine/ui/faults.h"
#include "game/catalogue/ChestParamsObj.h"
#include "game/client/ObjectsHolderScript.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/hud/FastInventarPanel.h"
#include "game/menus/CaseWheel.h"
#include "game/menus/CharItem.h"
#include "game/menus/CharMenu.h"
#include "game/menus/GuiseMenu.h"
#include "game/menus/HomeMenu.h"
#include "game/menus/MainMenu.h"
#include "game/menus/NewServerDialog.h"
#include "game/menus/OnlineMenu.h"
#include "game/menus/RoomItem.h"
#include "game/menus/UIOfferItem.h"
#include "game/menus/WeaponInfo.h"
#include "game/menus/itemDialogs.h"
#include "game/net/OnlineManager.h"
#include "game/platform/AdvertService.h"
#include "game/platform/IPlatform.h"
#include "game/server/GameParamsScript.h"
#include "game/server/InventoryScript.h"
#include "game/server/ServerScript.h"
#include "game/server/login.h"
#include "tests/net/WithRealtime.h"
#include "tests/scene/SceneTest.h"

using namespace tess;

namespace {

class MenuPlatform : public IPlatform {
    COMPONENT(MenuPlatform, IPlatform)

public:
    void Init(const Ref<Object>&, Name) override {}
    platformType platform() const override { return platformType::mobile; }
};
void MenuPlatform::describe(Describe<MenuPlatform>&) {}

struct CountingAdverts : AdvertNetwork {
    bool isReady(const std::string& advert) const override { return advert == "video"; }
    void show(const std::string&, AdvertCallback) override { ++shown; }
    int shown = 0;
};

// The game's own menu, without a server, a display, or a room behind it.
class MenusTest : public WithRealtime, public SceneTest {
protected:
    MenusTest() {
        setLogEcho(LogEcho::nothing);
        settings().eraseAll();
        Object& services = object("Services");
        services.add<ObjectsHolderScript>().setEnabled(false);
        services.add<ServerScript>();
        services.add<MenuPlatform>();
        copy(content->load<Template>("data/Inventory"));
        copy(content->load<Template>("data/Profile"));
        Tess::GPS->playerId = 1;
        Tess::GPS->playerName = "Ann";
        applyLoginReply(protocol::loginReply(R"({"offer": []})", ""));    // the offers of an earlier test would stay
        for (int types : {1 << 2 | 1 << 4, 1 << 4, 1 << 2}) {
            Tess::OH->mapTable.maps.emplace_back();
            Tess::OH->mapTable.maps.back().gameTypesFlags = types;
        }
        Tess::OH->mapTable.number();
    }
    ~MenusTest() override {
        AdvertService::network = nullptr;
        setLogEcho(LogEcho::problems);
    }

    void arrive() { ui = copy(content->load<Template>("screens/Menu")); }
    // One that another part of the game brings along.
    template<class T = ModalChild>
    T& dialog(const char* name) {
        Object& dialog = ui->addChild(name);
        dialog.setActive(false);
        return dialog.add<T>();
    }
    template<class T>
    T& find(const char* name) {
        return *ui->findBelow(name)->get<T>();
    }
    void pass(float seconds) {
        for (float left = seconds; left > 0; left -= 0.1f) frame(0.1);
    }

    Asset<Bundle> content = Bundle::open(TESSORA_BINARIES "/content/base.bundle");
    Ref<Object> ui;
};

}

TEST_F(MenusTest, ATileIsThereWhenWhatItOpensIs) {
    applyLoginReply(protocol::loginReply(
        R"({"offer": [{"type": 1, "expire": "2099-01-01", "params": "w3=0.7,i1"}, {"type": 3, "expire": "2099-01-01", "params": "x"}]})",
        ""));
    arrive();
    auto& offered = dialog<OfferDialog>("dialog_offer_3");
    frame();
    HomeMenu& home = *HomeMenu::homeMenu;
    EXPECT_TRUE(home.viral->isActive());
    auto tiles = home.offers->object().getAllBelow<UIOfferItem>();
    ASSERT_EQ(tiles.size(), 2);
    tiles[1]->OnClick();
    EXPECT_TRUE(offered.object().isActive());
    EXPECT_EQ(offered.offer->type, 3);

    auto& video = find<ModalChild>("dialog_video_gold");
    const std::string today = DateTime::utcNow().shortDate();
    for (auto [watched, day, isShown] :
         {std::tuple(4, today, true), {5, today, false}, {5, std::string("2020-01-01"), true}}) {
        settings().set("rv.turn", watched);
        settings().set("rv.dayA", day);
        home.ShowADButton();
        EXPECT_EQ(home.ADBtn->isActive(), isShown) << watched << " on " << day;
    }

    home.onVideoAd();
    EXPECT_TRUE(video.object().isActive());
    home.object().setActive(false);    // another page
    pass(29);
    home.object().setActive(true);
    frame();
    EXPECT_FALSE(home.viral->isActive());
    pass(1.5);
    EXPECT_TRUE(home.viral->isActive());
    Tess::SN->QuestDone();
    frame();
    EXPECT_FALSE(home.viral->isActive());
}

TEST_F(MenusTest, GloryFillsTheBarFromRewardToReward) {
    for (auto [glory, last, next, isDone, share] :
         {std::tuple(10, 5, 15, false, 0.5f), {5, 0, 5, false, 1.f}, {20, 5, 15, false, 1.f}, {50, 5, 15, true, 0.f}})
        EXPECT_EQ(HomeMenu::gloryShare(glory, last, next, isDone), share) << glory;
}

TEST_F(MenusTest, NamesThatAreTooShortStayInTheInput) {
    arrive();
    frame();
    HomeMenu& home = *HomeMenu::homeMenu;
    home.nickname->setValue("Al");
    home.onNicknameSubmit();
    EXPECT_TRUE(find<ModalChild>("dialog_message").isLive());
    EXPECT_EQ(home.nickname->value(), "Al");
    home.nickname->setValue("");
    home.onNicknameSubmit();
    EXPECT_EQ(home.nickname->value(), "Ann");
}

TEST_F(MenusTest, TheFigureCanBeFilmedIntoAPicture) {
    arrive();
    frame();
    HomeMenu& home = *HomeMenu::homeMenu;
    home.cameraRender = ui->addChild("film").add<Camera>();
    home.FromRender = ui->addChild("screen").add<Image>();
    home.FromRender->setSize({200, 300});
    auto show = [&] {
        home.object().setActive(false);
        home.object().setActive(true);
        return home.cameraRender->target;
    };
    const Asset<RenderTexture> film = show();
    EXPECT_EQ(std::pair(film->width(), film->height()), std::pair(200, 300));
    EXPECT_EQ(home.FromRender->texture(), Asset<Texture>(film));
    EXPECT_EQ(show(), film);
    home.FromRender->setSize({100, 300});
    EXPECT_NE(show(), film);
}

TEST_F(MenusTest, SomeBattlesNeedALevel) {
    arrive();
    auto& page = find<OnlineMenu>("play_menu");
    page.needLevelMode = {0, 0, 5};
    Tess::GPS->playerLevel = 4;
    for (auto [type, can] : {std::pair(-1, true), {1, true}, {2, false}, {12, true}})
        EXPECT_EQ(page.CanPlayMode(type), can) << type;
    Tess::GPS->playerLevel = 5;
    EXPECT_TRUE(page.CanPlayMode(2));
}

TEST_F(MenusTest, GreetsThePlayer) {
    Tess::GPS->bonusDay = 3;
    Tess::GPS->playerName = "";
    Tess::GPS->playerCharacter = -1;
    Tess::GPS->dayNum = 5;
    settings().set("CountShowVideo", 2);
    arrive();
    frame();
    const Object& third = *ui->findBelow("day3");
    EXPECT_EQ(third.get<Sprite>()->sprite(), Name("reward"));
    EXPECT_EQ(Tess::GPS->bonusDay, 0);
    EXPECT_TRUE(find<ModalChild>("dialog_name").isLive());
    EXPECT_EQ(ModalPanel::currentDialog()->object().name(), "dialog_select_characters");
    EXPECT_EQ(settings().getInt("oldDay"), 5);
    EXPECT_EQ(settings().getInt("CountShowVideo"), 0);
}

TEST_F(MenusTest, AfterABattleItAsksForAnOpinionOrShowsAnAdvert) {
    arrive();
    frame();
    MainMenu& menu = find<MainMenu>("Menu");
    auto& question = dialog("dialog_rateapp");
    const int now = ServerScript::UnixTime();
    struct Case {
        const char* map;
        MapId id;
        bool wasGood;
        int answer, askedAt;
        bool asks;
    };
    for (const Case& one : {Case{"Yard", 1, false, -2, 0, true},
                            {"Yard", 1, false, -2, now - 60, false},
                            {"Yard", 1, false, 0, 0, false},
                            {"Yard", noMapYet, false, -2, 0, false},
                            {"Tutorial", 0, false, -2, 0, false},
                            {"Tutorial", 0, true, -2, 0, true}}) {
        auto last = make<TempMap>();
        last->mapName = one.map;
        last->Id = one.id;
        Tess::OH->lastTempMap = last;
        MainMenu::showRate = one.wasGood;
        settings().set("rateapp", one.answer);
        settings().set("rateappt", one.askedAt);
        question.object().setActive(false);
        menu.ShowRate();
        EXPECT_EQ(question.object().isActive(), one.asks) << one.map << one.id << one.wasGood << one.answer;
        EXPECT_FALSE(MainMenu::showRate);
    }

    CountingAdverts adverts;
    AdvertService::network = &adverts;
    settings().set("rateapp", 1);
    Tess::OH->lastTempMap->mapName = "Yard";
    auto leave20Battles = [&] {
        for (int i = 0; i < 20; ++i) menu.ShowRate();
    };
    Tess::GPS->playerVoices = 1;
    leave20Battles();
    EXPECT_EQ(adverts.shown, 0);
    Tess::GPS->playerVoices = 0;
    leave20Battles();
    EXPECT_EQ(adverts.shown, 1) << "the next one only after a while";
}

TEST_F(MenusTest, ANewRoomIsWhatThePlayerChose) {
    arrive();
    auto& dialog = find<NewServerDialog>("dialog_create_friends");
    dialog.object().setActive(true);
    frame();
    EXPECT_EQ(dialog.getGameType(), GameType::hide);
    dialog.gametype->choose(3);
    EXPECT_EQ(dialog.getGameType(), GameType::teams);
    dialog.map->choose(1);
    EXPECT_EQ(dialog.getMapId(), 1);
    dialog.password->setValue("secret");
    dialog.privateToggle->setValue(true);
    EXPECT_TRUE(dialog.password->object().isActive());
    dialog.privateToggle->setValue(false);
    EXPECT_FALSE(dialog.password->object().isActive());
    frame();
    EXPECT_EQ(dialog.access->text(), "Only with the password");

    int made = 0;
    dialog.cb = [&] { made += dialog.getPWD() == "secret"; };
    dialog.onCreateClick();
    EXPECT_EQ(made, 1);
    EXPECT_FALSE(dialog.cb);
    dialog.object().setActive(true);
    EXPECT_EQ(dialog.getPWD(), "");
    frame();
    EXPECT_EQ(dialog.access->text(), "Everybody can join");
    EXPECT_EQ(dialog.getGameType(), GameType::teams);
    EXPECT_EQ(dialog.getMapId(), 0);
}

TEST_F(MenusTest, FindDialogHandsTheTextToWhoAsked) {
    arrive();
    frame();
    auto& dialog = find<FindDialog>("dialog_find");
    std::string found;
    dialog.Open("A clan", [&] { found = FindDialog::instance->input->value(); }, Validation::none);
    dialog.input->setValue("fox");
    dialog.OnClick();
    EXPECT_EQ(found, "fox");
    EXPECT_FALSE(dialog.object().isActive());
    dialog.Open("A player", {}, Validation::none);
    EXPECT_EQ(dialog.title->text(), "A player");
    EXPECT_EQ(dialog.input->value(), "");
}

TEST_F(MenusTest, ARoomInAListShowsItsLockAndTheFriendsInIt) {
    arrive();
    frame();
    OnlineManager::instance()->friendTemplate = make<Template>(std::make_unique<Object>("friend"));
    OnlineManager::instance()->friendTemplate->root().add<Image>();
    auto known = make<FriendRecord>();
    known->id = 7;
    known->tx = make<Texture>();
    Tess::OH->friends = {known};
    RoomItem& row = ui->addChild("row").add<RoomItem>();
    row.locked = row.object().addChild("lock").add<Sprite>();
    row.friendsCont = row.object().addChild("friends").add<Grid>();
    row.room.friendsIds = {7, 8};
    frame();
    EXPECT_EQ(row.locked->alpha(), 0);
    ASSERT_EQ(row.friendsCont->items().size(), 1);
    EXPECT_EQ(row.friendsCont->items()[0]->get<Image>()->texture(), known->tx);
}

TEST_F(MenusTest, ItemsAreBoughtForWhatThePlayerHasAndElseTheBankOpens) {
    arrive();
    frame();
    constexpr int grenade = 1, cost = 30;
    Tess::GPS->inventarItemPrice1[grenade] = PriceValue(cost);
    for (auto [typed, money, isSent, isBank] : {std::tuple("2", 2 * cost - 1, false, true),
                                                {"-5", 1000, false, false},
                                                {"1001", 1001 * cost, false, false},
                                                {"2", 2 * cost, true, false},
                                                {"2", 2 * cost, false, false}}) {    // the first one isn't answered yet
        Tess::GPS->playerMoney = money;
        BuyItemDialog::open(grenade);
        frame();
        auto& dialog = find<BuyItemDialog>("dialog_buy_item");
        dialog.cnt->setValue(typed);
        dialog.onEditCount();
        dialog.onBuy();
        EXPECT_EQ(!dialog.object().isActive(), isSent || isBank) << typed << " for " << money;
        EXPECT_EQ(ui->findBelow("shop_menu")->isActive(), isBank) << typed << " for " << money;
        dialog.object().setActive(false);
        Tes2Menu::instance()->CloseTab();
        frame();
    }
}

TEST_F(MenusTest, NobodyPaysToOpenAWeaponThatALesserOneStillBlocks) {
    arrive();
    frame();
    constexpr int sniperRifle = 5, grenadeLauncher = 7, impactRifle = 19;
    Tess::GPS->playerMoney = 100000;
    for (auto [weapon, level, dialog] : {std::tuple(impactRifle, 2, "dialog_message"),
                                         {sniperRifle, 2, "dialog_unlock"},
                                         {impactRifle, 4, "dialog_unlock"},
                                         {impactRifle, 6, "dialog_gun"},
                                         {grenadeLauncher, 7, "dialog_gun"}}) {
        Tess::GPS->playerLevel = level - 1;
        WeaponDialog::offer(weapon);
        frame();
        EXPECT_EQ(ModalPanel::currentDialog()->object().name(), dialog) << weapon << " at level " << level;
        ModalPanel::close();
        frame();
    }
}

TEST_F(MenusTest, TheArsenalTellsWhatItCostsToOpenAWeaponEarly) {
    arrive();
    frame();
    constexpr int assaultRifle = 3, price = 600, opening = 2000;
    Tess::GPS->weaponsPrice1[assaultRifle] = price;
    Tes2Menu::instance()->OpenTab("Arsenal_menu");
    frame();
    WeaponInfo& info = *ui->findBelow("Arsenal_menu")->getBelow<WeaponInfo>();
    for (int level : {0, 1}) {
        Tess::GPS->playerLevel = level;
        info.ShowWeapon(assaultRifle);
        EXPECT_EQ(info.opening->object().isActive(), level == 0);
        EXPECT_NE(info.opening->text().find(inThousands(opening)), std::string::npos) << info.opening->text();
        EXPECT_EQ(info.buy->text->text(), inThousands(price)) << "the button keeps the price";
    }
}

TEST_F(MenusTest, APressOnAPlaceShowsItsThingOrEmptiesAnEditablePlace) {
    arrive();
    frame();
    constexpr int pumpGun = 2, revolver = 12, medkit = 9;
    for (int weapon : {pumpGun, revolver}) Tess::GPS->inventarWeapons[weapon] = 1;
    Tess::GPS->inventarItems[medkit] = 1;
    List<FastInventar>& carried = Tess::IS->fastInventar;
    carried[1] = {InventarType::weapons, pumpGun};
    carried[2] = {InventarType::weapons, revolver};
    carried[3] = {InventarType::items, medkit};
    auto& bar = *ui->findBelow("home")->findBelow("quick")->get<FastInventarPanel>();
    for (auto [place, filter] : {std::pair(1, "guns"), {2, "pistols"}, {3, "aid"}}) {
        frame();
        bar.slots[place]->object().send("OnClick");
        frame();
        EXPECT_TRUE(ui->findBelow("items3d_menu")->findBelow(filter)->get<Toggle>()->value()) << place;
        Tes2Menu::instance()->CloseTab();
    }
    bar.editable = true;
    bar.slots[1]->object().send("OnClick");
    EXPECT_EQ(carried[1], FastInventar::NONE);
    bar.SelectSlot({InventarType::weapons, revolver});
    bar.slots[1]->object().send("OnClick");
    EXPECT_TRUE(carried[1].is(InventarType::weapons));
    EXPECT_EQ(carried[2], FastInventar::NONE) << "a thing is in one place only";
}

TEST_F(MenusTest, TheWardrobeTellsWhatAThingAdds) {
    arrive();
    frame();
    auto rows = [&] {
        Tes2Menu::instance()->OpenTab("guise_menu");
        frame();
        std::string shown;
        for (const Ref<CharItemParam>& row : find<GuiseMenu>("guise_menu").sliders) {
            if (row->object().isActive())
                shown += row->title->text() + row->value->text() + " " + row->increment->text() + " ";
        }
        Tes2Menu::instance()->CloseTab();
        return shown;
    };
    EXPECT_EQ(rows(), "");
    Tess::GPS->skinBonus[0][2] = 1.5f;
    Tess::GPS->charParamsPrice[2][0][4] = 1;
    EXPECT_EQ(rows(), Localize::BonusTypeStr[2] + ": 3 +1.5 ");
}

TEST_F(MenusTest, HowToGetLeadsToTheGloryTrackOrToTheBetterChest) {
    arrive();
    frame();
    constexpr int bruiser = 3;
    auto press = [&] {
        Tes2Menu::instance()->OpenTab("char_menu");
        frame();
        CharMenu::charMenu->onItemSelect(bruiser);
        CharMenu::charMenu->onFindClick();
        frame();
    };
    press();
    EXPECT_TRUE(ui->findBelow("Glory_menu")->isActive());
    Tess::GPS->gloryCharacters = make<ChestParamsObj>();
    press();
    EXPECT_TRUE(ui->findBelow("shop_menu")->isActive());
    EXPECT_EQ(ModalPanel::currentDialog()->object().name(), "dialog_buy_chest");
}

TEST_F(MenusTest, OnlyAnotherCharacterOrLookCanBeChosen) {
    arrive();
    GameParamsScript& profile = *Tess::GPS;
    profile.playerCharacter = 1;
    profile.appearance[1] = 2;
    Tes2Menu::instance()->OpenTab("char_menu");
    frame();
    CharMenu& page = *CharMenu::charMenu;
    auto offer = [&] { return page.apply->object().find("label")->get<Label>()->text(); };
    EXPECT_EQ(offer(), "YOUR CHOICE: ");    // names come with a language
    page.OnRotationRight();
    EXPECT_EQ(offer(), "CHOOSE ");
    page.onItemSelect(0);
    EXPECT_EQ(offer(), "CHOOSE ");
}

TEST_F(MenusTest, ANewThingThatFindsNoPlaceIsNamed) {
    arrive();
    frame();
    constexpr int pumpGun = 2, revolver = 12, rifle = 3;
    for (int weapon : {pumpGun, revolver, rifle}) Tess::IS->carryNew({InventarType::weapons, weapon});
    pass(1);
    EXPECT_TRUE(ui->findBelow("SM")->getBelow<Label>()->text().starts_with(Localize::weaponNames[rifle] + ": "));
}

TEST_F(MenusTest, WhatWasRentedLeavesItsPlaceWhenItsTimeIsOver) {
    arrive();
    frame();
    constexpr int hospital = 0, place = 6;
    Tess::GPS->inventarSpecItems[hospital] = static_cast<int>(gameTime()) + 3;
    Tess::IS->fastInventar[place] = {InventarType::spec, hospital};
    pass(1);
    EXPECT_TRUE(Tess::IS->fastInventar[place].is(InventarType::spec));
    pass(3);
    EXPECT_FALSE(Tess::IS->fastInventar[place].is(InventarType::spec));
}

TEST_F(MenusTest, TheCharactersStandInTheOrderOfTheirRarity) {
    arrive();
    frame();
    List<Asset<CharacterParamsObj>> characters;
    for (auto rarity : {characterTypeRarity::Unique, characterTypeRarity::Unique, characterTypeRarity::Common}) {
        characters.push_back(make<CharacterParamsObj>());
        characters.back()->rarety = rarity;
    }
    Tess::IS->characters = characters;
    Tess::GPS->playerCharacters = {1, 0, 1};
    auto shown = [&](const char* grid) {
        List<int> ids;
        for (const Ref<Object>& row : find<Grid>(grid).items()) ids.push_back(row->get<CharItem>()->itemId);
        return ids;
    };
    Tes2Menu::instance()->OpenTab("char_menu");
    frame();
    EXPECT_EQ(shown("available"), (List<int>{2, 0}));
    EXPECT_EQ(shown("others"), (List<int>{1}));
}

TEST(CaseWheelTest, ComesToRestWithThePrizeInTheMiddle) {
    for (float frame : {1.f / 30, 1.f / 144, 0.9f}) {
        for (int prize = 0; prize < 6; ++prize) {
            CaseWheel wheel{.width = 120, .things = 6};
            wheel.spin();
            for (int i = 0; i < 50; ++i) wheel.turn(frame);
            wheel.stopAt(prize);
            float seconds = 0;
            for (; wheel.isTurning() && seconds < 30; seconds += frame) wheel.turn(frame);
            EXPECT_NEAR(wheel.distanceOf(prize), 0, 0.01f) << frame;
            EXPECT_EQ(wheel.middle(), prize) << frame;
            EXPECT_LT(seconds, 15) << frame;
        }
    }
}

namespace {

// The same on the screen of a phone.
class PhoneTest : public MenusTest {
protected:
    PhoneTest() { Zoom::forFingers = true; }
    ~PhoneTest() override { Zoom::forFingers = false; }

    void expectFitsFingers(Object& page, const std::string& name) {
        frame();
        if (page.name() != "popup") ui->findBelow("popup")->setActive(false);    // "Connecting"
        for (const std::string& fault : layoutFaults(page)) ADD_FAILURE() << name << ": " << fault;
    }
};

}

TEST_F(PhoneTest, EverythingCanBeReadAndPressed) {
    Tess::GPS->playerName = "Blockfox_Maximilian";
    Tess::GPS->playerMoney = 12345678;
    Tess::GPS->playerLevel = 12;    // has the longest name
    for (const auto& [language, size] :
         {std::pair("en_US", Resolution{800, 360}), std::pair("ru_RU", Resolution{800, 360}),
          std::pair("en_US", Resolution{1334, 750}), std::pair("ru_RU", Resolution{1334, 750})}) {
        const Screen device({.kind = Screen::Kind::none, .size = size});
        LocalizeUtils::load(content->load<TextAsset>(language)->text);
        arrive();
        frame();
        for (Object* page : ui->getBelow<HeadPanel>()->home->parent()->children()) {
            page->setActive(true);
            expectFitsFingers(*page, language);
            page->setActive(false);
        }
        for (const Ref<NewServerDialog>& room : ui->getAllBelow<NewServerDialog>(true)) room->privateToggle->setValue(true);
        for (const Ref<ModalChild>& dialog : ui->getAllBelow<ModalChild>(true)) {
            dialog->open();
            expectFitsFingers(dialog->object(), language);
            dialog->object().setActive(false);
        }
        destroy(ui);
        frame();
    }
}
