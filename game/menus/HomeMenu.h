#pragma once

#include "engine/graphics/Camera.h"
#include "engine/ui/Grid.h"
#include "engine/ui/Image.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/TextInput.h"
#include "game/player/DressScript.h"
#include "game/ui/Rank.h"

namespace tess {

class TaskDesc;
struct Offer;
struct PackInfo;

// The first page of the menu: the player's name and progress, offers, and the way into a battle.
class HomeMenu : public Component {
    COMPONENT(HomeMenu, Component)

public:
    static inline Ref<HomeMenu> homeMenu;

    // The player
    Ref<TextInput> nickname;
    Ref<Label> nickName, version;
    Ref<Rank> rank;
    void onNicknameChange();
    void onNicknameSubmit();
    void UpdateName(const std::string& answer);

    // Glory
    Ref<Label> curentGlory, nextGlory;
    Ref<Sprite> filedTexture;    // the filled part of the bar
    Ref<Object> reward;          // shown when the player can take a reward
    Ref<Label> withBots;         // tells new players that PLAY leads to bots, and where friends meet
    Ref<Object> aboutHunt;       // makes room for it
    void FillSlider();
    // Share of the way from the last reward to the next one. At 1 or more the player can take a reward.
    static float gloryShare(int glory, int last, int next, bool trackIsDone);

    // The figure, which the player turns by dragging. It can be recorded as a picture.
    Ref<Object> DragObj;          // area for dragging; empty: the whole page
    Ref<Object> roomCharacter;    // the figure's stand
    List<Ref<DressScript>> dressScript;
    Ref<Camera> cameraRender;
    Ref<Image> FromRender;
    void showCharacter();    // shows the player's character in the chosen appearance
    void OpenChar();

    Ref<Object> unsaved;    // shown to guests whose identity can't be saved on this device

    // Tiles. A tile is hidden if the scene doesn't have the dialog that it opens.
    Ref<Grid> offers;
    Asset<Template> offerTemplate;    // has a UIOfferItem
    Asset<Template> packTemplate;     // has a UIPackItem
    Ref<Object> viral, ADBtn;         // buttons to gifts for friends, and to coins for a video
    Ref<Object> cases;                // shown while the player has a case to open
    Ref<Object> starterPacks;         // shown while several starter packs are for sale
    Ref<Object> viral_dialog;
    void ShowOffer(const std::shared_ptr<const Offer>& offer);
    void ShowPack(const PackInfo& pack);
    void ShowStarterPack();    // lists all starter packs
    void ShowTask(const Asset<TaskDesc>& task);
    void ShowADButton();
    void onViral();
    void onVideoAd();
    void OnUpgradeParams();
    void OnCasesMenu();
    void NotifyUpdate();
    void ItemsCubesUpdate();
    void UpgradeParamRecountBonuces() {}    // receives a message for all menus; nothing to do here

    void onQuickPlay();
    void CMD_map(const List<std::string>& words);
    void CMD_ofmap(const List<std::string>& words);

protected:
    void enabled() override;
    void start() override;
    void update() override;

private:
    void film();
    void warnOfLoss();
    void fillOffers();
    void ShowValidPacks();    // called when the prices of the packs are known
    void turn();

    static constexpr float firstTurn = 33, degreesAPixel = 1.f / 6;
    float newCharRotation_ = firstTurn;
    float savesAgain_ = 0;      // real time of the next try to save
    float viralReturns_ = 0;    // game time at which the button comes back
    bool autosaveNickname_ = false;
    bool showedPacks_ = false;
    bool enterStert_ = false;    // the page was already shown once
};

}
