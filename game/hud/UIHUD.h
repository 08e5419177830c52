#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Sprite.h"

namespace tess {

class ActiveAbility;
class DamageSprite;
class HUDAmmo;
class HUDBar;
class HUDBonus;
class HUDBuffs;
class HUDChat;
class HUDCrosshair;
class HUDKills;
class HUDPoints;
class HUDStatus;
class HUDTasks;
class HUDTeams;
class HUDTimer;
class SystemMessages;

// The battle screen: its parts by name, for all who show something there, and what it reads from the own avatar by itself.
class UIHUD : public Component {
    COMPONENT(UIHUD, Component)

public:
    UIHUD();
    ~UIHUD() override;
    static UIHUD& standIn() { return standInOf<UIHUD>(); }

    Ref<HUDCrosshair> crosshair;
    Ref<DamageSprite> damages;    // where hits come from
    Ref<Image> aim;               // the scope
    Ref<Object> fight;            // what only the living see
    Ref<HUDBar> hp;
    Ref<Object> ammoGo;
    Ref<HUDAmmo> ammo;
    Ref<Object> recharge;
    Ref<tess::Sprite> rechargeFill;
    Ref<Label> frags;

    Ref<Object> specItems;               // what the player carries: always there for the living
    Ref<Object> weapons;                 // the chooser
    List<Ref<ActiveAbility>> ability;    // one for each card slot
    Ref<HUDBar> activityProgress;        // of something that takes a while

    Ref<Object> wait;                              // for the next round
    Ref<Object> BestPlayerDialog, RewardDialog;    // between two rounds
    Ref<SystemMessages> sm;                        // in the middle of the screen
    Ref<HUDTimer> timer;
    Ref<HUDTeams> teams;
    Ref<HUDKills> kills;
    Ref<HUDBonus> bonus;
    Ref<HUDPoints> points;
    Ref<HUDTasks> tasks;
    Ref<HUDBuffs> buffs;
    Ref<HUDChat> chat;
    Ref<Object> chatInput;    // the button of phones
    Ref<Object> score;        // while its key is held
    Ref<Label> waitLabel;
    Ref<Label> activityMessage;    // what can be done here,
    Ref<Object> activityKey;       // and the key for it, where there are keys
    List<Ref<Widget>> sides;       // what stands at the other side for left-handed players
    Ref<Object> twoHandedGO;       // so do all things on it

    // Buttons of phones that follow what is in the hand, and what can be done here
    Ref<tess::Sprite> fire;
    List<Name> ButtonNamesFire;    // its pictures: for what strikes, for what shoots
    Ref<HUDAmmo> reload;
    Ref<Object> useActivity;

    bool isVisible() const;
    void setVisible(bool on);
    void Init();         // the battle begins
    void BeginGame();    // the own avatar is there
    void SetTeam(int team);
    void ToggleFight(bool on);
    void SetLeftHandedMode(bool lefthanded);
    void ActivityMessage(const std::string& text);    // for as long as it is said again
    void ShowAbility();                               // of the cards that the own avatar wears in its team
    void ShowWeaponsSelect();
    void HideWeaponsSelect() { _hideWeapon = 0; }
    void ActivityProgress();

    // The controls that the player may put where he likes; the order is that of the stored places.
    List<Ref<Object>> dragControls;
    void ApplyConfig();

protected:
    void start() override { ApplyConfig(); }
    void update() override;

private:
    void showAmmo();
    void showWait();

    float _hideWeapon = 0;            // when the chooser goes
    float activityMessageTime = 0;    // when text and bar of an activity go
    bool isLeftHanded_ = false;
};

}
