#pragma once

#include "game/player/DressScript.h"
#include "game/ui/SystemMessages.h"
#include "game/ui/Tes2Menu.h"

namespace tess {

// The root of the menu scene: greets the player after the start and after each battle, and gives the back key to whom it
// belongs.
class MainMenu : public Tes2Menu {
    COMPONENT(MainMenu, Tes2Menu)

public:
    static inline Ref<SystemMessages> sm;
    static void tell(const std::string& text);    // in the middle of the screen
    static void ShowBank();

    // The figures on the turntable behind the menu, one for each look of a character.
    List<Ref<DressScript>> dressCharacter;
    void DressToCharacters(int team, int character = -1, int look = -1);    // −1: the player's own; all looks
    void dressRoom();                                                       // as the profile says
    void HiddeModels(int look);                                             // shows only this one; −1: all

protected:
    void start() override;
    void update() override;

private:
    void greet();
    void onPlayerModelsLoaded();
    void armFigures();
    int shownWeapon_ = -1;
};

}
