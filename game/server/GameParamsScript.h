#pragma once

#include "engine/scene/Component.h"
#include "game/catalogue/BotConfig.h"
#include "game/catalogue/TasksDesc.h"
#include "game/server/GameRules.h"
#include "game/server/PlayerProfile.h"
#include "game/server/PriceTables.h"
#include "game/server/Reply.h"
#include "game/server/gloryTrack.h"
#include "services/gameserver/cardRules.h"

namespace tess {

class ChestParamsObj;
struct ChestContent;
class EndGameStats;
class Material;

// The player's profile: account, possessions, prices, and the rules that the server can change. The login reply fills the
// profile, and answers to purchases change it.
class GameParamsScript : public Component, public PlayerProfile, public PriceTables, public GameRules {
    COMPONENT(GameParamsScript, Component)

public:
    bool isVIP() const { return vipEnd > gameTime(); }

    // Characters
    int currentCharacterXp() const { return characterXp[shownCharacter()]; }
    void learn(int experience);    // as the server books it
    std::string playerClothesStr() const { return GetClothCharacter(shownCharacter()); }
    std::string GetClothCharacter(int character) const;                 // "3;-1;…": clothes by place of the body
    std::string GetClothCharacterNew(int character, int look) const;    // the clothes that belong to the appearance
    int GetPriceUpgardeCharacter(int level) const;
    int GetCurentExp(int character) const;    // experience since the current level began
    List<int> allExpFromLevel;                // sums of xpFromLvl; filled by the first SetAllExp()
    void SetAllExp();
    void SetSelectCharacter(int character, int look, ServerReply done);
    void CharacterUpgrade(int character, int price, Reply<bool> done);
    void GiveCharacter(int character);    // gives the player a character that he has earned on the glory track

    // Upgrades that the account has bought for all of its characters: health, armour, speed and defence.
    static constexpr int parameterSteps = 7;
    int ParameterLevel(size_t parameter) const;
    float ParameterValue(size_t parameter) const;    // includes the steps that VIP adds
    float ParameterGain(size_t parameter) const;     // difference to the value of a beginner

    // Cards. `done` gets true and the resulting card when the server has agreed.
    using CardCallback = Reply<bool, const CardProgress&>;
    void DeliteCard(int id, int level, int count);
    void HiddenCard(int id, int level, int count, bool hidden);    // lays cards aside for crafting, or takes them back
    int CardCount(int id, int level) const;                        // without cards that are laid aside
    int GetPriceUpgardeCard(int level) const;
    cardRules::Card CardRule(const CardProgress& card) const;
    void ReplaceCard(const CardProgress& card, int character, int slot, CardCallback done);    // no card: clears the slot
    // Raises the level of the card in a character's slot. With character and slot −1, the card is one of the collection.
    void CardMerge(int id, int level, int price, int character, int slot, CardCallback done);
    void SellCard(const CardProgress& card, int count, CardCallback done);
    void Craft(const List<CardProgress>& given, CardCallback done);

    // Draws the content of a chest, or takes `money` as its content, and sends the request to open the chest.
    void OpenChest(const Asset<ChestParamsObj>& chest, int item, int money, ServerReply done);
    int _srv_GetCard(int commonChance, int rareChance);    // draws one rarity
    // Adds the content to the profile. Empty when the server has refused.
    std::optional<ChestContent> TakeChest(const std::string& answer);

    // The glory track
    int GetNextInterval(int glory) const;
    void CalcNextGlory();
    void CollectNextGlory();                  // called when the next reward was taken
    Asset<ChestParamsObj> gloryCharacters;    // the characters of the track, in their order
    List<GloryReward> GloryTrack() const;
    // Requests the next reward. `done` gets it like the content of a chest, or nothing when the server refuses.
    void TakeGloryReward(const GloryReward& reward, Reply<const std::optional<ChestContent>&> done);
    static int ligaIntForRating(int rating);    // 0 to 15
    static std::string ligaTextForRating(int rating);

    void EndRound(int gameType, const EndGameStats& stats, ServerReply done);
    void RestartNewDay();

    // Settings and language
    struct MouseSensParams {
        float Value, Min, Max;
    };
    static constexpr MouseSensParams mouseSensMob{8.5f, 0.5f, 10};
    float mouseSens = 10, mouseSensMin = 0.5f, mouseSensMax = 25;
    const std::string& locale() const { return locale_; }
    void SetLocale(const std::string& locale);

    // Queues that no screen shows. SystemMessages::tellInMenu() and BattleListener::message() reach the player.
    struct MessagesStruct {
        std::string message;
        Color color;
        float time = 0;    // on the game clock; white messages stay longer
        float queuedAt = 0;
    };
    static constexpr float messageTime = 7;
    List<MessagesStruct> MessagesStrs, SystemMessagesStrs;
    bool showMessages = false;
    void printMessage(const std::string& text, Color color) { print(MessagesStrs, text, color); }
    void printSystemMessage(const std::string& text, Color color) { print(SystemMessagesStrs, text, color); }
    void ClearMessages() { MessagesStrs.clear(); }

    Asset<BotConfig> botConfig;
    List<Asset<TasksDesc>> tasks;    // used when the server sends no tasks
    List<int> controlPoints;
    Asset<Material> standartMat, superRimOutLineMat, waponRimOutLineMat, ammoRimOutLineMat;    // outlines of avatars

protected:
    void created() override;
    void start() override;
    void destroyed() override;

private:
    static void print(List<MessagesStruct>& queue, const std::string& text, Color color);
    Routine downloadLocale(std::string locale);

    std::string locale_ = "Unknown";
};

}
