#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Sprite.h"

namespace tess {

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
    List<Ref<Widget>> sides;    // what stands at the other side for left-handed players
    Ref<Object> twoHandedGO;    // so do all things on it
    Ref<Label> activityMessage;    // what the use key would do

    bool isVisible() const;
    void setVisible(bool on);
    void Init();         // the battle begins
    void BeginGame();    // the own avatar is there
    void SetTeam(int team);
    void ToggleFight(bool on);
    void SetLeftHandedMode(bool lefthanded);
    void ActivityMessage(const std::string& text);    // for as long as it is said again

protected:
    void update() override;

private:
    void showAmmo();
    void showWait();

    bool isLeftHanded_ = false;
    float activityMessageTime = 0;
};

}
