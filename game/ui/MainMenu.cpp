#include "game/ui/MainMenu.h"

#include "game/core/MusicManagerScript.h"
#include "game/core/ObjectsHolderScript.h"
#include "game/core/Tess.h"

namespace tess {

void MainMenu::describe(Describe<MainMenu>&) {}

void MainMenu::start() {
    if (Tess::MM) Tess::MM->ChangeMusic(0);
    Tess::OH->FillFriendsRating();
    Tess::OH->EndLoading();
}

}
