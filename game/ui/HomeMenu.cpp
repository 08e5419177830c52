#include "game/ui/HomeMenu.h"

#include "engine/base/Log.h"
#include "engine/base/utf8.h"
#include "engine/graphics/TextLayout.h"
#include "engine/net/Realtime.h"
#include "engine/scene/World.h"
#include "engine/ui/EventListener.h"
#include "game/core/DataUtils.h"
#include "game/core/Localize.h"
#include "game/core/ObjectsHolderScript.h"
#include "game/core/Tess.h"
#include "game/net/OnlineManager.h"
#include "game/server/GameParamsScript.h"
#include "game/server/ServerScript.h"
#include "game/ui/NameDialog.h"
#include "game/ui/Tes2UI.h"

namespace tess {

void HomeMenu::describe(Describe<HomeMenu>& home) {
    home.field("nickname", &HomeMenu::nickname)
        .field("nickName", &HomeMenu::nickName)
        .field("rank", &HomeMenu::rank)
        .field("curentGlory", &HomeMenu::curentGlory)
        .field("version", &HomeMenu::version)
        .field("filedTexture", &HomeMenu::filedTexture)
        .field("reward", &HomeMenu::reward)
        .method("onQuickPlay", &HomeMenu::onQuickPlay)
        .method("onNicknameChange", &HomeMenu::onNicknameChange)
        .method("onNicknameSubmit", &HomeMenu::onNicknameSubmit)
        .method("UpdateName", &HomeMenu::UpdateName)
        .method("CMD_ofmap", &HomeMenu::CMD_ofmap);
}

void HomeMenu::start() {
    homeMenu = *this;
    roomCharacter_ = world().firstTagged("Turntable");
    EventListener::of(object()).onDrag = [this](Vector2 pixels) { newCharRotation_ -= pixels.x * degreesAPixel; };
    if (!Tess::GPS) return;
    Tess::SS->require("Assets2");
    const GameParamsScript& profile = *Tess::GPS;
    version->setText("0.99.4 O" + realtime().version() + " R" + std::to_string(Tess::SS->bundles.assetRevision));
    nickname->setValue(profile.playerName);
    nickName->setText(profile.playerName);
    if (rank) rank->show(profile.playerLevel);
    FillSlider();
}

void HomeMenu::enabled() {
    newCharRotation_ = firstTurn;
    if (Tess::GPS) FillSlider();
}

void HomeMenu::update() {
    if (roomCharacter_) {
        Transform& figure = roomCharacter_->transform();
        figure.setLocalRotation(
            nlerp(figure.localRotation(), rotationFromAngles({0, newCharRotation_, 0}), 5 * frameTime()));
    }
    if (autosaveNickname_ && !nickname->hasFocus()) onNicknameSubmit();
}

// A free-for-all, until there is the infection mode, which the matchmaker's own quick play asks for.
void HomeMenu::onQuickPlay() {
    OnlineManager::instance()->QuickPlayType(static_cast<int>(GameType::shooter), OnlineManager::any, false);
}

void HomeMenu::CMD_ofmap(const List<std::string>& words) {
    int map = DataUtils::IntParseFast(words[1]);
    if (Tess::OH->findMapInfo(MapId(map)))
        OnlineManager::instance()->QuickPlayType(static_cast<int>(GameType::shooter), map, true);
    else
        logError("ER0RR:012 No map with this index");
}

// The name

void HomeMenu::onNicknameChange() { autosaveNickname_ = nickname->value() != Tess::GPS->playerName; }

void HomeMenu::onNicknameSubmit() {
    std::string name = strip(nickname->value());
    if (name.empty()) {
        nickname->setValue(Tess::GPS->playerName);
        return;
    }
    autosaveNickname_ = false;
    if (characterCount(name) < shortestName)
        Tes2UI::MessageBox("Имя должно быть длиннее 3х символов");
    else if (name != Tess::GPS->playerName)
        Tess::SS->SaveNewName(Tess::GPS->playerId, name);
}

void HomeMenu::UpdateName(const std::string& answer) {
    if (answer.substr(0, answer.find(';')) != "1") Tes2UI::MessageBox(Localize::nick_taken);
    nickname->setValue(Tess::GPS->playerName);
    nickName->setText(Tess::GPS->playerName);
}

// Glory

float HomeMenu::gloryShare(int glory, int last, int next, bool trackIsDone) {
    if (trackIsDone) return 0;
    if (next + last - glory < 0) return 1;
    if (glory < next) return static_cast<float>(glory - last) / static_cast<float>(next - last);
    return static_cast<float>(next + last - glory);
}

void HomeMenu::FillSlider() {
    const GameParamsScript& profile = *Tess::GPS;
    bool isDone = !profile.gloryGradation.empty() && profile.gloryGradation.back().maxGlory < profile.nextGloryOpen;
    float share = gloryShare(profile.glory, profile.lastGloryOpen, profile.nextGloryOpen, isDone);
    curentGlory->setText(std::to_string(profile.glory));
    filedTexture->setFill(share);
    if (reward) reward->setActive(share >= 1);
}

}
