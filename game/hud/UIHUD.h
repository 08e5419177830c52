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

// The battle screen. It shows the values of this client's avatar and switches the displays that aren't always visible.
// Displays with news of their own are BattleListeners and aren't listed here.
class UIHUD : public BattleListener {
    COMPONENT(UIHUD, BattleListener)

public:
    UIHUD();
    ~UIHUD() override;

    Ref<HUDCrosshair> crosshair;
    Ref<Image> aim;       // the picture of the scope
    Ref<Object> fight;    // displays for living players only
    Ref<HUDBar> hp;
    Ref<Object> ammoGo;
    Ref<HUDAmmo> ammo;
    Ref<Object> recharge;
    Ref<tess::Sprite> rechargeFill;
    Ref<Label> frags;

    Ref<Object> weapons;                 // the weapon chooser
    List<Ref<ActiveAbility>> ability;    // one for each card slot
    Ref<HUDBar> activityProgress;        // progress of an action that takes some seconds

    Ref<SystemMessages> sm;    // messages in the middle of the screen
    Ref<HUDTimer> timer;
    Ref<HUDChat> chat;
    Ref<Object> chatInput;    // the chat button of phones
    Ref<Object> score;        // the table of players, shown while its key is held
    Ref<Label> waitLabel, waitReason;
    Ref<Object> activity;          // contains the next two labels and the progress bar
    Ref<Label> activityMessage;    // the action that is possible here
    Ref<Label> activityKey;        // the key for that action; hidden on touch screens
    List<Ref<Widget>> sides;       // displays that change sides for left-handed players
    Ref<Object> twoHandedGO;       // its children are mirrored for left-handed players, too

    // Touch buttons that depend on the weapon and on possible actions.
    Ref<tess::Sprite> fire;
    List<Name> ButtonNamesFire;    // pictures of the fire button: melee weapon, gun, claws, view of the dead
    Ref<HUDAmmo> reload;
    Ref<Object> useActivity;
    Ref<Object> fireSniper, zoom, touchChange, jump, touchDown;

    bool isVisible() const;
    void setVisible(bool on);
    void SetLeftHandedMode(bool lefthanded);
    void ShowWeaponsSelect();
    void ActivityProgress();

    // The controls that the player can move. Their order is that of the saved places.
    List<Ref<Object>> dragControls;
    void ApplyConfig();

    void battleBegan() override;
    void screenShown(bool on) override { setVisible(on); }
    void timeLeft(int seconds) override;
    void fuseBurns(int seconds) override;
    void message(const std::string& text, float seconds) override;
    void messageOf(int team, const std::string& text, float seconds) override;
    void avatarEntered() override;
    void fightShown(bool on) override;
    void weaponChanged() override { _hideWeapon = 0; }
    void cardsChanged() override;    // shows the cards that the avatar has in its present team
    void mayDo(const std::string& what, const std::string& key) override;
    void goesOn(const std::string& text, float gone, float seconds) override;

protected:
    void enabled() override { placeControls(); }    // a life may begin while a dialog hides this screen
    void update() override;

private:
    static Color colorOf(int team);
    static bool isScoped();
    void placeControls();
    void showClock(int seconds, Color color);
    void showAmmo();
    void showTouchButtons();
    void showActivity();
    void showWait();

    float _hideWeapon = 0;             // time at which the weapon chooser disappears
    float activityBegan_ = 0;          // time at which the action became possible
    float activityMessageTime = 0;     // times at which the text of the action
    float activityProgressTime = 0;    // and its progress bar disappear
    bool isLeftHanded_ = false;
    std::vector<bool> isMirrored_;    // for each entry of `sides`
};

}
