#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Sprite.h"
#include "game/rules/BattleListener.h"

namespace tess {

class ActiveAbility;
class HUDAmmo;
class HUDBar;
class HUDChat;
class HUDCrosshair;
class HUDTimer;
class SystemMessages;

// The battle screen: what it reads from the own avatar, and what is only there at times. Parts with news of their own are
// BattleListeners and need no name here.
class UIHUD : public BattleListener {
    COMPONENT(UIHUD, BattleListener)

public:
    UIHUD();
    ~UIHUD() override;

    Ref<HUDCrosshair> crosshair;
    Ref<Image> aim;       // the scope
    Ref<Object> fight;    // displays that only the living see
    Ref<HUDBar> hp;
    Ref<Object> ammoGo;
    Ref<HUDAmmo> ammo;
    Ref<Object> recharge;
    Ref<tess::Sprite> rechargeFill;
    Ref<Label> frags;

    Ref<Object> weapons;                 // the chooser
    List<Ref<ActiveAbility>> ability;    // one for each card slot
    Ref<HUDBar> activityProgress;        // of something that takes a while

    Ref<SystemMessages> sm;    // in the middle of the screen
    Ref<HUDTimer> timer;
    Ref<HUDChat> chat;
    Ref<Object> chatInput;    // the button of phones
    Ref<Object> score;        // while its key is held
    Ref<Label> waitLabel, waitReason;
    Ref<Object> activity;          // around the next ones and the progress
    Ref<Label> activityMessage;    // what can be done here,
    Ref<Label> activityKey;        // and the key for it, where there are keys
    List<Ref<Widget>> sides;       // displays that change sides for left-handed players
    Ref<Object> twoHandedGO;       // its children are mirrored for left-handed players, too

    // Buttons of phones that follow what is in the hand, and what can be done here
    Ref<tess::Sprite> fire;
    List<Name> ButtonNamesFire;    // its pictures: for what strikes, for what shoots, for claws
    Ref<HUDAmmo> reload;
    Ref<Object> useActivity;

    bool isVisible() const;
    void setVisible(bool on);
    void SetLeftHandedMode(bool lefthanded);
    void ShowWeaponsSelect();
    void ActivityProgress();

    // The controls that the player may put where he likes; the order is that of the stored places.
    List<Ref<Object>> dragControls;
    void ApplyConfig();

    void battleBegan() override;
    void screenShown(bool on) override { setVisible(on); }
    void timeLeft(int seconds) override;
    void fuseBurns(int seconds) override;
    void message(const std::string& text, float seconds) override;
    void messageOf(int team, const std::string& text, float seconds) override;
    void avatarEntered() override { fightShown(true); }
    void fightShown(bool on) override;
    void weaponChanged() override { _hideWeapon = 0; }
    void cardsChanged() override;    // those that the own avatar wears in its team
    void mayDo(const std::string& what, const std::string& key) override;
    void goesOn(const std::string& text, float gone, float seconds) override;

protected:
    void enabled() override { placeControls(); }    // a life may begin behind a dialog
    void update() override;

private:
    static Color colorOf(int team);
    void placeControls();
    void showClock(int seconds, Color color);
    void showAmmo();
    void showActivity();
    void showWait();

    float _hideWeapon = 0;            // when the chooser goes
    float activityBegan_ = 0;         // when it became possible
    float activityMessageTime = 0;    // when the text of an activity goes,
    float activityProgressTime = 0;   // and its bar
    bool isLeftHanded_ = false;
    std::vector<bool> isMirrored_;    // each of the sides
};

}
