#pragma once

#include "game/player/DressScript.h"
#include "game/ui/SystemMessages.h"
#include "game/ui/Tes2Menu.h"

namespace tess {

class AppearanceDescObj;
class Camera;

// The root of the menu scene: greets the player after the start and after each battle, and gives the back key to whom it
// belongs.
class MainMenu : public Tes2Menu {
    COMPONENT(MainMenu, Tes2Menu)

public:
    static Ref<Object> dialog(std::string_view name);    // none when this scene has none of that name

    // The room behind the menu: a turntable with a stand for each look of a character, and the figures on them.
    List<Ref<Object>> roomCharacter;
    List<Ref<DressScript>> dressCharacter;
    List<Asset<AppearanceDescObj>> appearance;                              // of the character that was shown last
    void DressToCharacters(int team, int character = -1, int look = -1);    // −1: the player's own; all looks
    void dressRoom();                                                       // as the profile says
    void HiddeModels(int look);                                             // shows only this one; −1: all

    // The camera of a page with a room of its own.
    Ref<Camera> roomCamera() const { return _roomCamera; }
    void setRoomCamera(const Ref<Camera>& camera);
    Ref<Camera> shownCamera() const;    // that one, else the street's

    // After a battle: asks what the player thinks of the game, or shows an advert.
    static inline bool showRate = false;    // a good moment to ask, also after the tutorial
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
    Ref<Camera> _roomCamera;
    std::pair<int, int> shownWeapon_{-1, -1};    // and its paint
    static inline std::pair<int, int> shownLevel_;    // of which player
    Ref<Object> fireworks_;    // once he has reached another one
    float celebrationEnd_ = 0;
};

}
