/*
 * Builds HUD widgets, partly from the templates of the real content, over a battle that does not
 * run by itself. Tests set fields of the battle or its players, let frames pass, and read the
 * labels, sprites and transforms that the widgets have changed. The first avatar made becomes the
 * player's own, which decides what the map, the markers and the tables show. Time moves only with
 * frame(), so lifetimes are counted in frames.
 */
#include "engine/assets/Bundle.h"
#include "engine/graphics/Camera.h"
#include "engine/physics/CharacterController.h"
#include "engine/ui/screen.h"
#include "game/battle/TeamControllerBase.h"
#include "game/battle/sides.h"
#include "game/core/Tess.h"
#include "game/hud/HUDBuffs.h"
#include "game/hud/HUDChat.h"
#include "game/hud/HUDKills.h"
#include "game/hud/HUDPoints.h"
#include "game/hud/HUDStatus.h"
#include "game/hud/MiniMap.h"
#include "game/hud/ScoreBoard.h"
#include "game/hud/TeamStartMenu.h"
#include "game/hud/UIHUD.h"
#include "game/hud/hudValues.h"
#include "game/player/PlayerScript.h"
#include "game/server/InventoryScript.h"
#include "tests/battle/StillBattle.h"

using namespace tess;

namespace {

// Widgets of the game's own content, over a battle that stands still.
class HudTest : public StillBattle {
protected:
    HudTest() {
        battle->gameType = GameType::teams;
        battle->gameMode = GameMode::teams;
        battle->teamColor = {Color(1, 0, 0, 1), Color(0, 0, 1, 1)};
    }

    // Hides the helper of the base class and calls it with an object that already has a controller
    // and a camera, which the widgets look through.
    PlayerScript& avatar(Vector3 place, int team) {
        Object& made = object("Player", nullptr);
        made.add<NetworkView>();
        made.add<CharacterController>();
        Ref<Camera> camera = made.addChild("CameraObj").addChild("Camera").add<Camera>();
        PlayerScript& player = StillBattle::avatar("Player", team, place, &made);
        player.cameraComp = camera;
        // Has to be read before the next line sets ps: the first avatar gets 0, those after it 1.
        player.kind = battle->ps ? 1 : 0;
        if (!battle->ps) battle->ps = player;
        return player;
    }
    Asset<Template> hud(const std::string& name) { return content->load<Template>("hud/" + name); }

    // Opened from the built binaries, so the content must be built before these tests run.
    Asset<Bundle> content = Bundle::open(TESSORA_BINARIES "/content/base.bundle");
};

}

TEST_F(HudTest, ValuesAreWrittenAsTheirPartsSay) {
    // Minutes go on past 59 instead of turning into hours, and time below zero shows as none.
    for (auto [seconds, text] : {std::pair(125, "02:05"), {6000, "100:00"}, {-3, "00:00"}})
        EXPECT_EQ(HUDTimer::textOf(seconds), text);

    Object& shown = object("Bar");
    HUDBar& bar = shown.add<HUDBar>();
    bar.label = shown.addChild("label").add<Label>();
    bar.bar = shown.addChild("bar").add<ProgressBar>();
    bar.setMaxvalue(5);
    bar.setValue(2);
    EXPECT_EQ(bar.label->text(), "2");
    // The label now shows the rest, 5 - 1.5 = 3.5, while the bar stays at the share reached, 1.5 /
    // 5 = 0.3.
    bar.showOneMinus = true;
    bar.format = "{0:0.0} s";
    bar.setValue(1.5f);
    EXPECT_EQ(bar.label->text(), "3.5 s");
    EXPECT_FLOAT_EQ(bar.bar->value(), 0.3f);
}

TEST_F(HudTest, ChatShowsTheNewestLinesForAWhile) {
    HUDChat& chat = *copy(hud("chat")).get<HUDChat>();
    frame();
    chat.Add("[FF0000]red without an end");
    chat.Add("plain");
    // The open colour is closed at the end of its own line, or it would run on into the next
    // message.
    EXPECT_EQ(chat.textLabel->text(), "[FF0000]red without an end[-]\nplain");
    for (int i = 0; i < 60; ++i) chat.Add(std::to_string(i));
    EXPECT_TRUE(chat.textLabel->text().ends_with("\n57\n58\n59"));
    chat.setScrollValue(0);
    // Of 62 lines the last fifty remain, 10 to 59. Scroll value 0 is the oldest end, and new lines
    // show at the other.
    EXPECT_TRUE(chat.textLabel->text().starts_with("10\n11\n")) << "fifty are kept";
    int frames = 0;
    while (!chat.textLabel->text().empty() && ++frames < 1000) frame(0.1);
    // Nothing goes for 15 seconds, which are 150 frames; then the lines kept leave one by one.
    EXPECT_NEAR(frames, 15 / 0.1 + chat.paragraphHistory, 2) << "one a frame, after their time";
}

TEST_F(HudTest, ALongChatMessageDoesNotPassForTwo) {
    HUDChat& chat = *copy(hud("chat")).get<HUDChat>();
    frame();
    // Enough blanks to push the rest onto a new line, where it would look like a message from ann.
    chat.Add("eve: yes" + std::string(200, ' ') + "ann: I give up");
    const std::string shown = chat.textLabel->text();
    // Continued lines are indented by four blanks, which tells them from the start of a message.
    EXPECT_NE(shown.find("\n    "), shown.npos);
    EXPECT_EQ(shown.find("\nann"), shown.npos) << shown;
}

TEST_F(HudTest, TheKillFeedHasFiveLines) {
    HUDKills& feed = object("Kills").add<HUDKills>();
    feed.itemTemplate = hud("killed");
    frame();
    auto lines = [&] { return feed.object().getAllBelow<KilledItem>().size(); };
    for (int i = 0; i < 6; ++i) feed.Add("ann", "bob", 1, {}, {});
    // The sixth pushes out the oldest at once, without waiting for a frame.
    EXPECT_EQ(lines(), 5);
    // 1.5 seconds. The five came at the same moment, yet they leave one a frame and not together.
    for (int i = 0; i < 15; ++i) frame(0.1);
    EXPECT_EQ(lines(), 5);
    frame(0.1);
    EXPECT_EQ(lines(), 4);
    frame(0.1);
    EXPECT_EQ(lines(), 3);
}

TEST_F(HudTest, MarkersStayOnTheScreen) {
    avatar(zero, 0);
    HUDPoints& points = object("Points").add<HUDPoints>();
    points.marker = hud("marker");
    // In order: near, far, far to the right, right behind, and behind on either side. The child at
    // an index is the marker of the point at that index.
    points.list = {{0, 0, 6}, {0, 0, 60}, {100, 0, 1}, {0, 0, -10}, {5, 0, -5}, {-5, 0, -5}};
    frame();
    auto marker = [&](size_t i) -> Transform& { return points.object().child(i).transform(); };
    EXPECT_NEAR(glm::length(marker(0).localPosition()), 0, 1);
    EXPECT_NEAR(marker(0).localScale().x, 0.8f, 0.01f);
    // Distance shrinks a marker, from 0.8 at 6 units to 0.3 at 60.
    EXPECT_NEAR(marker(1).localScale().x, 0.3f, 0.01f);
    // Half the screen less the border, turned from pixels into the units that the widgets are
    // placed in.
    const Vector2 rim = (screenPixels() / 2.0f - points.bor) / pixelsPerUnit();
    EXPECT_NEAR(marker(2).localPosition().x, rim.x, 1);
    EXPECT_NEAR(marker(3).localPosition().x, 0, 1) << "right behind the player";
    EXPECT_LT(marker(3).localPosition().y, -rim.y / 2);
    // A point behind the camera is mirrored by the perspective division, so left and right would
    // be swapped if it were used as it comes.
    EXPECT_GT(marker(4).localPosition().x, rim.x / 2) << "behind him on the right";
    EXPECT_LT(marker(5).localPosition().x, -rim.x / 2);
    points.Remove();
    EXPECT_FALSE(points.object().child(0).isActive());
}

TEST_F(HudTest, TheMapShowsMatesAndWhoShoots) {
    avatar(zero, 0);
    // The mate is far off and the opponent close by, so distance alone cannot explain why only the
    // mate is shown.
    PlayerScript &mate = avatar({100, 0, 0}, 0), &opponent = avatar({10, 0, 0}, 1);
    Object& frameOfMap = object("Map");
    MiniMap& map = frameOfMap.add<MiniMap>();
    map.turning = frameOfMap.addChild("turning");
    map.tx = map.turning->addChild("picture").add<Image>();
    map.point = "map_point";
    map.arrow = "map_arrow";
    map.teamPointTemplate = hud("map_point");
    frame();
    // Markers stand in the order in which the avatars were made: the player, the mate, the
    // opponent.
    auto marker = [&](size_t i) { return map.tx->object().child(i).getBelow<tess::Sprite>(); };
    EXPECT_EQ(marker(0)->alpha(), 0) << "the player himself";
    EXPECT_EQ(marker(1)->alpha(), 1);
    EXPECT_EQ(marker(1)->sprite(), "map_arrow") << "beyond the rim";
    EXPECT_EQ(marker(2)->alpha(), 0);
    // A shot gives an opponent away for a while, in the colour of his team.
    opponent.lastShotTime = gameTime();
    frame();
    EXPECT_EQ(marker(2)->alpha(), 1);
    EXPECT_EQ(marker(2)->sprite(), "map_point");
    EXPECT_EQ(marker(2)->color(), battle->teamColor[1]);
    mate.dead = true;
    // 3.1 seconds later the shot is forgotten. The mate is hidden for another reason: he is dead.
    for (int i = 0; i < 31; ++i) frame(0.1);
    EXPECT_EQ(marker(1)->alpha(), 0);
    EXPECT_EQ(marker(2)->alpha(), 0);
}

TEST_F(HudTest, APanelAppearsWithItsMode) {
    HUDTeams& panel = object("Teams").add<HUDTeams>();
    Object& side = panel.object().addChild("red");
    panel.teams = {side.add<HUDTeamScore>()};
    panel.teams[0]->lable = side.addChild("points").add<Label>();
    panel.teams[0]->bg = side.addChild("own").add<Widget>();
    // Hides the panel until it is known whether the game has teams. It must still hear of later
    // events while inactive.
    tellBattle(&BattleListener::battleBegan);
    EXPECT_FALSE(panel.object().isActive());
    tellBattle(&BattleListener::avatarEntered);
    // gameMode is already set to teams by the fixture, so the panel goes by the controller, which
    // is still absent.
    EXPECT_FALSE(panel.object().isActive()) << "a game without teams";

    battle->gameTypeController = battle->object().add<TeamControllerBase>();
    battle->teamScore[0] = 7;
    avatar(zero, 0);
    tellBattle(&BattleListener::avatarEntered);
    frame();
    EXPECT_TRUE(panel.object().isActive());
    EXPECT_EQ(panel.teams[0]->value(), "7");
    // The own player is in team 0, so the background that marks his side is shown.
    EXPECT_EQ(panel.teams[0]->bg->alpha(), 1);
}

TEST_F(HudTest, PlacesToFightForAreStars) {
    HudStars& panel = object("Stars").add<HudStars>();
    panel.grid = panel.object().addChild("row").add<Grid>();
    panel.starTemplate = hud("star");
    panel.ShowStars(3);
    // Replaces the three stars from before; adding to them would make five.
    panel.ShowStars(2);
    panel.ToggleStar(1, 1);
    // An index past the last star is ignored, and the count below stays at two.
    panel.ToggleStar(2, 1);    // there is none
    frame();
    ASSERT_EQ(panel.grid->items().size(), 2);
    EXPECT_EQ(panel.stars[0]->sprite(), "star_0");
    EXPECT_EQ(panel.stars[1]->sprite(), "star_2");
    // A sprite is set by name, so this makes sure that the content really has a picture for it.
    for (const auto& star : panel.stars) EXPECT_TRUE(star->hasSprite(star->sprite()));
}

TEST_F(HudTest, TablesHaveTheFirstPlayersAndTheOwnOne) {
    for (const char* name : {"Ann", "Bob", "Cid", "Dan", "Eve"}) {
        PlayerScript& player = avatar(zero, 0);
        PlayerInfo& row = battle->playersInfo.back();
        row.Name = name;
        // Row and player get the same number, from 1 to 5, by which they can be matched.
        row.onlineId = player.onlineId = static_cast<int>(battle->playersInfo.size());
    }
    // Makes Dan, the fourth, the own player in place of Ann, who was made first.
    battle->ps = battle->playersInfo[3].ps;
    auto namesIn = [&](size_t most, size_t columns) {
        Object& table = object("Table");
        PlayerRows rows;
        rows.show(table, hud("player"), [](const PlayerInfo&) { return true; }, most, columns);
        std::string names;
        for (Object* row : table.children()) names += row->get<TabRow>()->name->text() + ' ';
        return names;
    };
    EXPECT_EQ(namesIn(SIZE_MAX, 1), "Ann Bob Cid Dan Eve ");
    // Dan is beyond the first three, so he takes the last place from Cid.
    EXPECT_EQ(namesIn(3, 1), "Ann Bob Dan ");
    // Names run down the columns, Ann Bob Cid and then Dan Eve, but the children are laid line by
    // line, hence the mixed order.
    EXPECT_EQ(namesIn(SIZE_MAX, 2), "Ann Dan Bob Eve Cid ");    // line by line
}

TEST_F(HudTest, BuffsGoWhenTheirTimeIsUp) {
    HUDBuffs& strip = object("Buffs").add<HUDBuffs>();
    strip.icon = hud("buff");
    strip.buffs = {"heart", "medkit"};
    strip.ActivateBuffs(0, Color(1, 0, 0, 1), 2);
    // A duration of 0 means that the buff stays.
    strip.ActivateBuffs(1, Color(0, 1, 0, 1), 0);
    auto buffs = [&] { return strip.object().getAllBelow<BuffItem>(); };
    for (int i = 0; i < 11; ++i) frame(0.1);
    ASSERT_EQ(buffs().size(), 2);
    // Ten of the eleven frames count: one of the two seconds is gone, which leaves half. With all
    // eleven it would be 0.45.
    EXPECT_NEAR(buffs()[0]->FillSprite->fill(), 0.5f, 0.01f);
    for (int i = 0; i < 11; ++i) frame(0.1);
    ASSERT_EQ(buffs().size(), 1);
    EXPECT_EQ(buffs()[0]->BuffSprite->sprite(), "medkit") << "it has no end";
}

TEST_F(HudTest, ButtonsOfPhonesFollowWhatIsInTheHand) {
    // Brings in the weapon table, which has to exist before its size is read below.
    copy(content->load<Template>("data/Inventory"));
    PlayerScript& player = avatar(zero, 0);
    UIHUD& screen = object("HUD").add<UIHUD>();
    screen.fire = object("fire").add<tess::Sprite>();
    screen.ButtonNamesFire = {"touch_strike", "touch_fire"};
    screen.reload = object("reload").add<HUDAmmo>();
    screen.reload->label = object("rounds").add<Label>();
    constexpr int rifle = 3, knife = 8;
    // Clips and bullets are indexed by weapon, so they need an entry for each one in the table.
    player.clips.assign(Tess::IS->weaponParams.size(), 30);
    player.bullets.assign(Tess::IS->weaponParams.size(), 90);
    // The knife comes twice, to show that the reload button also hides again after the rifle.
    for (auto [weapon, picture, hasRounds] :
         {std::tuple(knife, "touch_strike", false), {rifle, "touch_fire", true}, {knife, "touch_strike", false}}) {
        player.currentWeapon = weapon;
        frame();
        EXPECT_EQ(screen.fire->sprite(), picture);
        EXPECT_TRUE(screen.fire->hasSprite(picture));
        EXPECT_EQ(screen.reload->object().isActive(), hasRounds);
    }
    // The rounds in the clip, not the 90 bullets in store.
    EXPECT_EQ(screen.reload->label->text(), "30");
}

// The first two numbers are the players on the side in question and on the other one, followed by
// the total and the most allowed.
TEST(TeamChoice, KeepsBothSidesEven) {
    struct Case {
        sides::Sides sides;
        bool mayJoin;
    };
    const Case cases[] = {
        {{3, 1, 4, 10}, false},
        {{1, 3, 4, 10}, true},
        {{0, 0, 1, 10}, true},
        {{4, 4, 8, 8}, false},         // full
        {{4, 1, 5, 8, true}, true},    // his own
        {{2, 2, 4, 10, false, true}, false},
        {{1, 2, 4, 10, false, true}, true},
    };
    // The distance from the start of the array is printed, which names the case that failed.
    for (const Case& c : cases) EXPECT_EQ(sides::mayJoin(c.sides), c.mayJoin) << &c - cases;

    // There is an answer only if exactly one side has nobody; with both empty or both filled there
    // is none.
    EXPECT_EQ(sides::emptySide(2, 0), 1);
    EXPECT_EQ(sides::emptySide(0, 1), 0);
    EXPECT_EQ(sides::emptySide(0, 0), std::nullopt);
    EXPECT_EQ(sides::emptySide(1, 3), std::nullopt);
}
