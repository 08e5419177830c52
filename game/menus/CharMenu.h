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

// The page of a character: his looks, his qualities as a person and as a zombie, his level and his cards.
class CharMenu : public Component {
    COMPONENT(CharMenu, Component)

public:
    static inline Ref<CharMenu> charMenu;

    int selectedChar = -1;
    int curentAppearance = 0;
    void onItemSelect(int character);

    // Name, description and rarity of the character
    Ref<Label> characterNameLabel, description, rarity;
    List<Ref<Object>> stats;    // health, gun, blow, infection, speed
    List<Ref<Toggle>> teams;    // zombies, people
    void OnTeamToggle();
    void OnInfo(int stat);

    // His level
    Ref<Label> lvlLabel, experience;
    Ref<ProgressBar> skillAmount;
    Ref<UpgradeButton> upgrade;
    void OnUpgrade();

    // His cards: his own, then those that the player has chosen
    List<Ref<SlotCard>> skills;
    List<Ref<Label>> places;              // below them: the card's name, or from which level on the place is open
    List<Ref<Button>> upgradeButtons;     // by place; the own card rises with him
    void FillSlots();
    void OnSkill();
    void OpenDialogUpgrade(int place);

    // His looks
    Ref<Label> lookName;
    List<Ref<Sprite>> looks;
    Ref<Button> apply, find;
    Ref<Object> wardrobe;    // leads there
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
    PackInfo pack() const;    // that sells the look
    int team() const;
    void CurentCharter(int appearance);
    void ApplyDress();
    void ApplyButtonActive();
    void SpecificationsFill();
    void fillLevel();
    Ref<FigureStage> figure_;
};

}
