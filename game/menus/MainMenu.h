#pragma once

#include "game/player/DressScript.h"
#include "game/ui/SystemMessages.h"
#include "game/ui/Tes2Menu.h"

namespace tess {

class AppearanceDescObj;
class Camera;

// The root of the menu scene. It greets the player after the start and after each battle, and passes the back key to the
// newest dialog or page.
class MainMenu : public Tes2Menu {
    COMPONENT(MainMenu, Tes2Menu)

public:
    static Ref<Object> dialog(std::string_view name);    // null when the scene has no such dialog

    // The room behind the menu. A turntable has a stand and a figure for each appearance of a character.
    List<Ref<Object>> roomCharacter;
    List<Ref<DressScript>> dressCharacter;
    List<Asset<AppearanceDescObj>> appearance;    // appearances of the character that was shown last
    void DressToCharacters(int team, int character = -1, int look = -1);    // −1: the player's own; all appearances
    void dressRoom();                                                       // dresses the figures as in the profile
    void HiddeModels(int look);                                             // hides all figures but this one; −1: shows all

    // Camera of a page that has a room of its own.
    Ref<Camera> roomCamera() const { return _roomCamera; }
    void setRoomCamera(const Ref<Camera>& camera);
    Ref<Camera> shownCamera() const;    // roomCamera() if there is one, otherwise the street's camera

    // After a battle: asks for the player's opinion of the game, or shows an advert.
    static inline bool showRate = false;    // the player has just had a success, so the menu may ask
    float deltaVideoTime = 300;             // seconds between adverts
    void ShowRate();

    void onAppGroup();

protected:
    void start() override;
    void update() override;

private:
    void greet();
    void onPlayerModelsLoaded();
    void armFigures();
    void celebrateLevel();
    void catchUp();
    Ref<Camera> _roomCamera;
    std::pair<int, int> shownWeapon_{-1, -1};         // the weapon and its paint
    static inline std::pair<int, int> shownLevel_;    // the player and his level
    Ref<Object> fireworks_;                           // shown after the player has reached a level
    float celebrationEnd_ = 0;
    float lastInput_ = 0;    // real time
    bool isTyping_ = false;
};

}
