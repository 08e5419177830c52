/*
 * Implements the parts of the player's profile that need no request to the game server: settings,
 * upgrade values, experience, the glory track, message queues and the language. Most methods
 * compute from tables and possessions held in the base classes. The glory track has a state of its
 * own: lastGloryOpen is the last collected threshold, and CalcNextGlory() derives nextGloryOpen
 * from it. Tess::GPS points to the profile from created() on, before start() applies the stored
 * settings.
 */
#include "game/server/GameParamsScript.h"

#include "engine/assets/Bundle.h"
#include "engine/assets/TextAsset.h"
#include "engine/base/Settings.h"
#include "engine/graphics/Material.h"
#include "engine/scene/World.h"
#include "game/catalogue/ChestParamsObj.h"
#include "game/catalogue/EndGameStats.h"
#include "game/core/ClientRoot.h"
#include "game/core/DataUtils.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/core/TessApp.h"
#include "game/server/InventoryScript.h"
#include "game/server/ServerScript.h"
#include "game/server/wardrobe.h"

namespace tess {

void GloryGradation::describe(Describe<GloryGradation>& step) {
    step.field("maxGlory", &GloryGradation::maxGlory)
        .field("cutGlory", &GloryGradation::cutGlory)
        .field("typeIf", &GloryGradation::typeIf);
}

void GameParamsScript::describe(Describe<GameParamsScript>& profile) {
// The macro takes the text from the member's name, so renaming a member also changes the name
// under which it is described.
#define FIELD(name) profile.field(#name, &GameParamsScript::name)
    // Fields that a scene sets
    FIELD(xpFromLvl), FIELD(needLvlForSkill), FIELD(gloryGradation), FIELD(gloryCharacters), FIELD(dataStarterPakc),
        FIELD(duration), FIELD(minimumGloryForOnline), FIELD(age), FIELD(permissibleAge), FIELD(controlPoints),
        FIELD(botConfig), FIELD(tasks), FIELD(standartMat), FIELD(superRimOutLineMat), FIELD(waponRimOutLineMat),
        FIELD(ammoRimOutLineMat);
    // Fields that the server and the player change
    FIELD(playerId), FIELD(playerName), FIELD(playerLevel), FIELD(playerExp), FIELD(playerMoney), FIELD(playerFrags),
        FIELD(playerDead), FIELD(glory), FIELD(nextGloryOpen), FIELD(lastGloryOpen), FIELD(playerVoices), FIELD(vipEnd),
        FIELD(bonusDay), FIELD(firstVisit), FIELD(playerCharacter), FIELD(playerCharacters), FIELD(playerSkins),
        FIELD(characterXp), FIELD(characterLvl), FIELD(appearance), FIELD(hasAppearance), FIELD(cards), FIELD(inventarItems),
        FIELD(inventarWeapons), FIELD(inventarSpecItems), FIELD(weaponsSkin), FIELD(weaponsCurrentSkin),
        FIELD(playerIsClothes), FIELD(playerClothes), FIELD(playerHealth), FIELD(playerArmor), FIELD(playerSpeed),
        FIELD(playerDefend), FIELD(mouseSens), FIELD(clanwarNumPlayers), FIELD(nextMapTime), FIELD(SecondsToStartNewRound),
        FIELD(chancToEvent);
#undef FIELD
    profile.method("SetLocale", &GameParamsScript::SetLocale);
}

void GameParamsScript::created() {
    Tess::GPS = *this;
    world().keep(object());
}

void GameParamsScript::destroyed() { Tess::release(Tess::GPS, *this); }

void GameParamsScript::start() {
    mouseSens = settings().getFloat("mouseSens", mouseSensMob.Value);
    mouseSensMin = mouseSensMob.Min;
    mouseSensMax = mouseSensMob.Max;
    if (Tess::OH) {
        // The present value serves as the default when nothing is stored. The key for autofire is
        // "autoaim"; another key would lose the choice that players have stored.
        Tess::OH->autofire = settings().getInt("autoaim", Tess::OH->autofire) == 1;
        Tess::OH->lefthanded = settings().getInt("lefthanded", Tess::OH->lefthanded) == 1;
    }
    if (Tess::IS) dressCharacters(*this, *Tess::IS);
}

// Characters

std::string GameParamsScript::GetClothCharacter(int character) const {
    return DataUtils::Join(numClothesCharacters[character], ';');
}

std::string GameParamsScript::GetClothCharacterNew(int character, int look) const {
    return std::to_string(Tess::IS->characters[character]->appearanceObj[look]->dress->id);
}

// The clamp keeps the result usable as an index into the steps 0 to 7 of the price table, whatever
// level the profile holds.
int GameParamsScript::ParameterLevel(size_t parameter) const {
    const int levels[] = {playerHealth, playerArmor, playerSpeed, playerDefend};
    return std::clamp(levels[parameter], 0, parameterSteps);
}

float GameParamsScript::ParameterValue(size_t parameter) const {
    constexpr int vipSteps = 2;
    // VIP adds two steps but can't exceed the last one: level 3 counts as 5, level 6 as 7.
    const int step = std::min(ParameterLevel(parameter) + (isVIP() ? vipSteps : 0), parameterSteps);
    return charParamsPrice[parameter][static_cast<size_t>(step)][4];
}

// The comparison is with step 0 without VIP, so a VIP player has a gain even before buying an
// upgrade.
float GameParamsScript::ParameterGain(size_t parameter) const {
    return ParameterValue(parameter) - charParamsPrice[parameter][0][4];
}

int GameParamsScript::GetPriceUpgardeCharacter(int level) const {
    // Levels beyond the table cost as much as its last entry.
    return PriceUpgradeCharacter[std::min<size_t>(level, PriceUpgradeCharacter.size() - 1)];
}

void GameParamsScript::learn(int experience) {
    characterXp[shownCharacter()] += experience;
    playerExp += experience;
}

// Subtracts every step up to that of the current level, which needs xpFromLvl in rising order.
// With steps 0, 100 and 250, a character of level 1 with 130 experience has 30.
int GameParamsScript::GetCurentExp(int character) const {
    int experience = characterXp[character];
    const int step = xpFromLvl[characterLvl[character]];
    for (size_t level = 0; level < xpFromLvl.size() && xpFromLvl[level] <= step; ++level) experience -= xpFromLvl[level];
    return experience;
}

void GameParamsScript::SetAllExp() {
    // The sums are made once, so xpFromLvl must be filled before the first call. Steps 0, 100 and
    // 250 become 0, 100 and 350.
    if (!allExpFromLevel.empty()) return;
    int sum = 0;
    for (int step : xpFromLvl) allExpFromLevel.push_back(sum += step);
}

// Glory

int GameParamsScript::ligaIntForRating(int rating) {
    // The leagues repeat every 600 points. Below 100 each started ten is a step: 0 gives 0, 45
    // gives 5 and 95 gives 10. From 100 on each full hundred is one: 100 gives 11 and 599 gives
    // 15.
    const int place = rating % 600;
    if (place < 100) return static_cast<int>(std::ceil(static_cast<float>(place) / 10));
    return place / 100 + 10;
}

std::string GameParamsScript::ligaTextForRating(int rating) { return Localize::RankName[ligaIntForRating(rating)]; }

int GameParamsScript::GetNextInterval(int from) const { return nextGloryThreshold(gloryGradation, from); }

// Finds the first reward above the last collected one, and skips characters that the player already owns. Behind the end of
// the track the next reward is out of reach.
void GameParamsScript::CalcNextGlory() {
    constexpr int outOfReach = 1000;
    const int end = gloryGradation.empty() ? 0 : gloryGradation.back().maxGlory;
    auto after = [&](int collected) {
        int threshold = 0;
        while (threshold <= collected && threshold < end) {
            const int next = GetNextInterval(threshold);
            // Ends the walk if the gradation yields no higher threshold, which would otherwise
            // loop forever.
            if (next <= threshold) break;
            threshold = next;
        }
        // With an end of 500, a collected 500 gives 1500, which no reward has. A collected value
        // already beyond the end is returned unchanged.
        return threshold > collected ? threshold : collected == end ? end + outOfReach : collected;
    };
    nextGloryOpen = after(lastGloryOpen);
    if (!gloryCharacters || !Tess::IS) return;
    for (const GloryReward& reward : GloryTrack()) {
        const bool isOwned = reward.thing.is(InventarType::character) && playerCharacters[reward.thing.Num] > 0;
        // Moving on within the loop lets one pass skip several owned characters in a row, provided
        // that the rewards come in rising order.
        if (isOwned && reward.threshold == nextGloryOpen) nextGloryOpen = after(nextGloryOpen);
    }
}

// Translates the characters of the track into their indices in the inventory's list. It needs
// gloryCharacters and Tess::IS, which CalcNextGlory() checks beforehand.
List<GloryReward> GameParamsScript::GloryTrack() const {
    List<int> characters;
    for (const auto& one : gloryCharacters->charactersStruct) {
        const auto found = std::ranges::find(Tess::IS->characters, one.character);
        characters.push_back(static_cast<int>(found - Tess::IS->characters.begin()));
    }
    return gloryTrack(gloryGradation, characters);
}

void GameParamsScript::CollectNextGlory() {
    // This must come before CalcNextGlory(), which searches upwards from lastGloryOpen.
    lastGloryOpen = nextGloryOpen;
    TessAnalytics::SendStat("Glory step", {{"steps ", std::to_string(lastGloryOpen)}});
    CalcNextGlory();
}

// Messages

void GameParamsScript::print(List<MessagesStruct>& queue, const std::string& text, Color color) {
    constexpr size_t most = 16;
    const float now = gameTime();
    // Only the newest message is compared. A repeated text is dropped for 7 seconds, but A, B, A
    // queues all three.
    if (!queue.empty() && queue.back().message == text && now - queue.back().queuedAt < messageTime) return;
    const bool isWhite = color == Color{1, 1, 1, 1};
    // White messages get a time 7 seconds ahead, coloured ones the current time.
    queue.push_back({text, color, isWhite ? now + messageTime : now, now});
    // At most 16 messages remain; the oldest gives way.
    if (queue.size() > most) queue.erase(queue.begin());
}

// Language

void GameParamsScript::SetLocale(const std::string& locale) {
    if (locale_ == locale) return;
    // A built-in language takes effect at once; any other is downloaded, and locale_ changes only
    // when it has arrived.
    Asset<TextAsset> builtIn = findAsset<TextAsset>(locale);
    if (!builtIn) {
        // The texts are English until the language has arrived, and also when it can't be loaded.
        if (locale_ == LocaleTypes::Unknown && locale != LocaleTypes::EN) SetLocale(LocaleTypes::EN);
        startRoutine(downloadLocale(locale));
        return;
    }
    LocalizeUtils::load(builtIn->text);
    locale_ = locale;
    Tess::SendSceneMessage("OnLocalize");
}

// The locale is taken by value because the routine goes on after its caller has returned, when a
// reference might be dangling.
Routine GameParamsScript::downloadLocale(std::string locale) {
    Transfer transfer = http().get(BundleLibrary::assetPath() + locale + ".txt");
    co_await transfer;
    if (transfer.ok()) {
        LocalizeUtils::load(transfer.text());
        locale_ = locale;
    }
    // Sent after a failure too; the texts and locale_ are then still the previous ones.
    Tess::SendSceneMessage("OnLocalize");
}

}
