#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/ProgressBar.h"
#include "engine/ui/Toggle.h"
#include "game/menus/SlotCard.h"
#include "game/menus/UpgradeButton.h"
#include "game/ui/prices.h"

namespace tess {

class AppearanceDescObj;
class ChestParamsObj;
class FigureStage;
class MainMenu;
struct PackInfo;

// The page of a character: appearances, qualities as a human and as a zombie, level and cards.
class CharMenu : public Component {
    COMPONENT(CharMenu, Component)

public:
    static inline Ref<CharMenu> charMenu;

    int selectedChar = -1;
    int curentAppearance = 0;
    void onItemSelect(int character);

    // Name, description and rarity of the character
    Ref<Label> characterNameLabel, description, rarity;
    List<Ref<Object>> stats;    // health, guns, blows, infection, speed
    List<Ref<Toggle>> teams;    // as a zombie, as a human
    void OnTeamToggle();
    void ShowInfo();
    void OnInfo(int stat);

    // The character's level
    Ref<Label> lvlLabel, experience;
    Ref<ProgressBar> skillAmount;
    Ref<UpgradeButton> upgrade;
    void OnUpgrade();

    // Cards: first the character's own one, then those that the player has chosen.
    List<Ref<SlotCard>> skills;
    List<Ref<Label>> places;             // below each slot: the card's name, or the level that opens the slot
    List<Ref<Button>> upgradeButtons;    // by slot; the own card has the character's level and needs no button
    void FillSlots();
    void OnSkill();
    void OpenDialogUpgrade(int place);

    // The character's appearances
    Ref<Label> lookName;
    List<Ref<Sprite>> looks;
    Ref<Button> apply, find;
    Ref<Object> wardrobe;    // button to the wardrobe
    Ref<PriceButton> buy;
    void OnRotationLeft() { CurentCharter((curentAppearance + 3) % 4); }
    void OnRotationRight() { CurentCharter((curentAppearance + 1) % 4); }
    void onApplyClick();
    void onFindClick();
    void onBuyClick();
    void WasBought() { ApplyButtonActive(); }

protected:
    void created() override;
    void enabled() override;
    void update() override;

private:
    Ref<MainMenu> menu() const;
    const AppearanceDescObj* look() const;
    int boughtSkin() const;    // worn in place of the skin of the shown appearance, or −1
    PackInfo pack() const;     // the pack that sells the appearance
    int team() const;
    void CurentCharter(int appearance);
    void ApplyDress();
    void ApplyButtonActive();
    void SpecificationsFill();
    void fillLevel();
    Ref<FigureStage> figure_;
};

}
