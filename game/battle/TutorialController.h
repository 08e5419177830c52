#pragma once

#include "engine/base/List.h"
#include "game/rules/BattleListener.h"

namespace tess {

class HidePlace;
class NewDoorScript;
class PlayerScript;

// Leads a new player through the map "Tutorial", of which it is a part. Each thing that he does opens the way to the next one; zones
// and figures of the map call the steps in between. UITutorial shows it.
class TutorialController : public BattleListener {
    COMPONENT(TutorialController, BattleListener)

public:
    static inline Ref<TutorialController> instance;

    // Of the map
    List<Ref<NewDoorScript>> doorScripts;    // locked until the player has come out of his hiding place; the first one for good
    Ref<NewDoorScript> doorOpen;             // opens once the player has a weapon
    Ref<HidePlace> hideP;
    // The mark of the hiding place, the zombie that searches it, the mark of the weapons, then the zombies that attack an armed player
    List<Ref<Object>> objActive;
    float finalFadeMul = 0.3f;    // of the last picture, a second

    enum Step { look, walk, hide, hidden, comeOut, takeWeapon, fight, seek };
    int step() const { return step_; }
    const std::string& text() const { return text_; }    // its key
    void say(const std::string& key) { text_ = key; }
    bool showsJump() const { return showsJump_; }
    bool showsZoom() const { return showsZoom_; }
    bool showsFire() const { return showsFire_; }
    bool showsTable() const { return showsTable_; }
    float darkness() const { return darkness_; }    // 1: all black

    // Steps that the map calls
    void ShowJump();
    void ShowZoom() { showsZoom_ = true; }
    void ShowFire();
    void Hide();    // somebody comes near the hiding place
    void UnlockedHideExit();
    void ShowTable();
    void TakeWeapon();
    void TeachGun();    // after each zombie: how to aim, then how to reload
    void ReloadedGun();
    void SetZombie();
    void TeachEye();    // the last person is only seen with it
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
    float looked_ = 0;    // widths of the screen
    bool showsJump_ = false, showsZoom_ = false, showsFire_ = false, showsTable_ = false;
    float darkness_ = 0;
    std::optional<int> character_;    // that the player has chosen before
};

}
