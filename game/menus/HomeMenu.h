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
    Ref<Sprite> filedTexture;    // how full the bar is
    Ref<Object> reward;          // there is one to take
    void FillSlider();
    // Part of the way from the last reward to the next one; 1 and more when a reward can be taken.
    static float gloryShare(int glory, int last, int next, bool trackIsDone);

    // The figure, which turns after the player's drag. It can be filmed into a picture.
    Ref<Object> DragObj;          // none: the whole page
    Ref<Object> roomCharacter;    // its stand
    List<Ref<DressScript>> dressScript;
    Ref<Camera> cameraRender;
    Ref<Image> FromRender;
    void showCharacter();    // the player's own, in the look that he has chosen
    void OpenChar();

    // Tiles. A tile only shows if the dialog that it opens is in the scene.
    Ref<Grid> offers;
    Asset<Template> offerTemplate;    // with a UIOfferItem
    Asset<Template> packTemplate;     // with a UIPackItem
    Ref<Object> viral, ADBtn;         // gifts for friends, for a video
    Ref<Object> cases;                // shown while the player has one to open
    Ref<Object> viral_dialog;
    void ShowOffer(const std::shared_ptr<const Offer>& offer);
    void ShowPack(const PackInfo& pack);
    void ShowTask(const Asset<TaskDesc>& task);
    void ShowADButton();
    void onViral();
    void onVideoAd();
    void OnUpgradeParams();
    void OnCasesMenu();
    void NotifyUpdate();
    void ItemsCubesUpdate();
    void UpgradeParamRecountBonuces() {}    // menus tell it, and nothing here depends on that

    void onQuickPlay();
    void CMD_map(const List<std::string>& words);
    void CMD_ofmap(const List<std::string>& words);

protected:
    void enabled() override;
    void start() override;
    void update() override;

private:
    void film();
    void fillOffers();
    void ShowValidPacks();    // once their prices are known
    void turn();

    static constexpr float firstTurn = 33, degreesAPixel = 1.f / 6;
    float newCharRotation_ = firstTurn;
    float viralReturns_ = 0;    // on the game clock
    bool autosaveNickname_ = false;
    bool showedPacks_ = false;
    bool enterStert_ = false;    // the first showing is over
};

}
