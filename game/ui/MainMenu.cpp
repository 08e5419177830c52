#include "game/ui/MainMenu.h"

#include "engine/animation/Animator.h"
#include "engine/base/Settings.h"
#include "engine/graphics/MeshRenderer.h"
#include "engine/input/Input.h"
#include "engine/scene/World.h"
#include "game/core/MusicManagerScript.h"
#include "game/core/ObjectsHolderScript.h"
#include "game/core/ResourceManager.h"
#include "game/core/Tess.h"
#include "game/server/GameParamsScript.h"
#include "game/server/InventoryScript.h"
#include "game/server/ServerScript.h"

namespace tess {

void MainMenu::describe(Describe<MainMenu>&) {}

void MainMenu::tell(const std::string& text) {
    if (sm) sm->ShowMessage(text, {}, 5);
}

void MainMenu::ShowBank() { instance()->OpenTab("shop_menu"); }

void MainMenu::start() {
    if (Tess::MM) Tess::MM->ChangeMusic(0);
    Tess::SS->bundles.require("Assets5", [menu = Ref(*this)] {
        if (menu) menu->onPlayerModelsLoaded();
    });
    sm = Find<SystemMessages>("SM");
    head = object().getBelow<HeadPanel>(true);
    if (Tess::OH) {
        Tess::OH->FillFriendsRating();
        Tess::OH->EndLoading();
    }
    if (Tess::GPS) greet();
}

namespace {

// What the player would begin a battle with.
int firstWeapon() {
    for (size_t slot : {1, 2, 0}) {
        if (const FastInventar& item = Tess::IS->fastInventar[slot]; item.is(InventarType::weapons)) return item.Num;
    }
    const int character = Tess::GPS->shownCharacter();
    const auto& looks = Tess::IS->characters[character]->appearanceObj;
    const size_t look = static_cast<size_t>(Tess::GPS->appearance[character]);
    if (look < looks.size()) {
        for (const auto& weapon : looks[look]->weapons) {
            if (weapon && weapon->weaponGroup != WeaponGroup::melee) return weapon->id;
        }
    }
    constexpr int pistol = 1;    // nobody is without a gun
    return pistol;
}

}

void MainMenu::greet() {
    if (Tess::GPS->playerName.empty()) Tes2UI::FindAndOpenDialog("dialog_name");
    if (Tess::GPS->playerCharacter == -1) Tes2UI::FindAndOpenDialog("dialog_select_characters");
    if (settings().getInt("oldDay") != Tess::GPS->dayNum) Tess::GPS->RestartNewDay();
    Tess::GPS->SetAllExp();
}

// The figures

void MainMenu::onPlayerModelsLoaded() {
    std::vector<Ref<Object>> stands = world().tagged("Stand");
    dressCharacter.clear();
    for (const Ref<Object>& stand : stands) {
        Object& model = Tess::IS->GetPlayerModel();
        model.setParent(stand.get(), Reparent::resetPose);
        dressCharacter.push_back(model.get<DressScript>());
    }
    dressRoom();
    shownWeapon_ = -1;
}

void MainMenu::armFigures() {
    int weapon = firstWeapon();
    if (dressCharacter.empty() || weapon == shownWeapon_) return;
    shownWeapon_ = weapon;
    Asset<Template> gun = Tess::RM().charWeaponsGO[weapon];
    Ref<MeshRenderer> body = gun ? gun->root().getBelow<MeshRenderer>(true) : nullptr;
    for (const Ref<DressScript>& figure : dressCharacter) {
        Ref<Animator> animator = figure->get<Animator>();
        Ref<Object> hand = animator ? animator->bone(Bone::rightHand) : nullptr;
        Ref<Object> place = hand ? hand->find("Gun") : nullptr;
        if (!place) continue;
        Ref<MeshRenderer> shown = place->get<MeshRenderer>();
        if (!shown) shown = place->add<MeshRenderer>();
        shown->mesh = body ? body->mesh : nullptr;
    }
}

void MainMenu::dressRoom() {
    int character = Tess::GPS->playerCharacter;
    if (character >= 0)
        DressToCharacters(1, character, Tess::GPS->appearance[character]);
    else
        HiddeModels(static_cast<int>(dressCharacter.size()));    // none yet
}

void MainMenu::DressToCharacters(int team, int character, int look) {
    if (character < 0) character = Tess::GPS->shownCharacter();
    if (character >= std::ssize(Tess::IS->characters)) return;
    int looks = static_cast<int>(Tess::IS->characters[character]->appearanceObj.size());
    for (int i = 0; i < std::min(looks, static_cast<int>(dressCharacter.size())); ++i)
        dressCharacter[i]->ApplyDress(character, i, team);
    HiddeModels(look);
}

void MainMenu::HiddeModels(int look) {
    for (int i = 0; i < std::ssize(dressCharacter); ++i)
        dressCharacter[i]->object().parent()->setActive(look < 0 || look == i);
}

void MainMenu::update() {
    if (Tess::IS && Tess::GPS) armFigures();
    if (!input::pressed(Key::Escape)) return;
    if (Ref<ModalChild> dialog = ModalPanel::currentDialog())
        dialog->OnEscape();
    else if (head && head->currentTab)
        head->CloseAll(false);
    else
        Tes2UI::FindAndOpenDialog("dialog_exit");
}

}
