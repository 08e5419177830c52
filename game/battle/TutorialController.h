#pragma once

#include "engine/base/List.h"
#include "game/rules/BattleListener.h"

namespace tess {

class HidePlace;
class NewDoorScript;
class PlayerScript;

// Leads a new player through the map "Tutorial", which contains this component. Each action of the player starts the next
// step; zones and figures of the map call the steps in between. UITutorial shows the texts.
class TutorialController : public BattleListener {
    COMPONENT(TutorialController, BattleListener)

public:
    static inline Ref<TutorialController> instance;

    // Objects of the map
    List<Ref<NewDoorScript>> doorScripts;    // locked until the player has left his hiding place; the first one stays locked
    Ref<NewDoorScript> doorOpen;             // opens when the player has a weapon
    Ref<HidePlace> hideP;
    // Marks and figures: hiding place, searching zombie, weapons, and the zombies that attack the armed player.
    List<Ref<Object>> objActive;
    float finalFadeMul = 0.3f;    // fading of the last picture, per second

    enum Step { look, walk, hide, hidden, comeOut, takeWeapon, fight, seek };
    int step() const { return step_; }
    const std::string& text() const { return text_; }    // key of the text
    void say(const std::string& key) { text_ = key; }
    bool showsJump() const { return showsJump_; }
    bool showsZoom() const { return showsZoom_; }
    bool showsFire() const { return showsFire_; }
    bool showsTable() const { return showsTable_; }
    float darkness() const { return darkness_; }    // 1: completely black

    // Steps that objects of the map call
    void ShowJump();
    void ShowZoom() { showsZoom_ = true; }
    void ShowFire();
    void Hide();    // a zombie comes near the hiding place
    void UnlockedHideExit();
    void ShowTable();
    void TakeWeapon();
    void TeachGun();    // after each killed zombie: how to aim, then how to reload
    void ReloadedGun();
    void SetZombie();
    void TeachEye();    // the last human is only visible with this ability
    void OpenDoor() { lockDoors(false); }
    void BlockDoor() { lockDoors(true); }
    void CloseDoor();
    void SetLockedExit(bool locked);
    void ClearText() { text_.clear(); }
    void SpawnAmmo();
    void SpawnWeapon();
    void onCompleted();

    void battleBegan() override;

protected:
    void update() override;
    void destroyed() override;

private:
    void lockDoors(bool locked);
    void setActive(size_t object, bool on);
    void mark(int progress);
    void markGoals(const PlayerScript& avatar) const;
    Routine _CompletedFadeInAndExit();

    int step_ = look;
    std::string text_;
    float looked_ = 0;    // how far the player has looked around, in widths of the screen
    bool showsJump_ = false, showsZoom_ = false, showsFire_ = false, showsTable_ = false;
    float darkness_ = 0;
    std::optional<int> character_;    // the character that the player had chosen before
};

}
