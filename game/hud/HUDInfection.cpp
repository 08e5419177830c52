#include "game/hud/HUDInfection.h"

#include "engine/ui/Panel.h"
#include "engine/ui/Zoom.h"
#include "game/battle/HideController.h"
#include "game/catalogue/secondLife.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/mapobjects/LukeExit.h"
#include "game/player/PlayerScript.h"
#include "game/player/Terror.h"
#include "game/player/TessInput.h"
#include "game/rules/Battle.h"
#include "game/server/GameParamsScript.h"
#include "game/server/InventoryScript.h"

#include <algorithm>
#include <cmath>

namespace tess {

void HUDInfection::describe(Describe<HUDInfection>& panel) {
    panel.field("statusTeam", &HUDInfection::statusTeam)
        .field("status", &HUDInfection::status)
        .field("hideTexture", &HUDInfection::hideTexture)
        .field("sense", &HUDInfection::sense)
        .field("panic", &HUDInfection::panic)
        .field("panicTex", &HUDInfection::panicTex)
        .field("panicTween", &HUDInfection::panicTween)
        .field("boss", &HUDInfection::boss)
        .field("eventIcon", &HUDInfection::eventIcon)
        .field("eventText", &HUDInfection::eventText)
        .field("bossName", &HUDInfection::bossName)
        .field("bossHealth", &HUDInfection::bossHealth)
        .field("banner", &HUDInfection::banner)
        .field("bannerGround", &HUDInfection::bannerGround)
        .field("bannerText", &HUDInfection::bannerText);
}

void HUDInfection::avatarEntered() {
    rules_ = Tess::BCS->gameTypeController.as<HideController>();
    object().setActive(bool(rules_));
    if (!rules_) return;
    shownState_ = rules_->state();
    for (const Ref<Object>& part : {banner, boss, hideTexture}) part->setActive(false);
}

void HUDInfection::update() {
    if (!rules_) return;
    if (std::exchange(shownState_, rules_->state()) != shownState_) showState();
    if (banner->isSwitchedOn() && gameTime() > bannerUntil_) banner->setActive(false);
    const Ref<PlayerScript> avatar = Tess::BCS->ps;
    hideTexture->setActive(avatar && avatar->isHide);
    if (sense) sense->setActive(avatar && avatar->isZombie());
    panic->setActive(avatar && !avatar->dead && avatar->team == 1 && rules_->isRunning());
    if (avatar) showPanic(*avatar);
    if (gameTime() < nextUpdateHud) return;
    nextUpdateHud = gameTime() + rules_->config().deltaHudUpdate;
    const int living[] = {rules_->GetCountZombies(), rules_->countPeople()};
    for (size_t team = 0; team < std::min(statusTeam.size(), std::size(living)); ++team) {
        statusTeam[team]->setValue(living[team]);
        statusTeam[team]->bg->setAlpha(avatar && avatar->team == static_cast<int>(team) ? 1 : 0);
    }
    const Ref<RespBannerZombie> offer = object().getBelow<RespBannerZombie>();
    const std::string hint = offer && offer->canResp->isSwitchedOn() ? "" : orderOf(*rules_);
    status->setText(hint);
    status->object().parent()->setActive(!hint.empty() && !banner->isSwitchedOn());
    showBoss();
}

std::string HUDInfection::orderOf(const HideController& rules) {
    const Ref<PlayerScript> avatar = Tess::BCS->ps;
    const bool isOut = avatar && avatar->dead && rules.isRunning() && !rules.teamOfNextLife(*avatar);
    if (Tess::BCS->isWaiting || isOut) return Localize::ui_witeRestart;
    if (rules.state() == HideController::delayBefore) return Localize::ui_waitForOthers;
    if (rules.state() == HideController::spawnAndMutate) return Localize::ui_beforeInfection;
    if (!rules.isRunning() || !avatar || avatar->dead) return "";
    if (avatar->isZombie()) return Localize::T("Catch the survivors before the time is up");
    return rules.openHatch() ? Localize::T("A hatch is open: get out") : Localize::T("Stay alive until the time is up");
}

void HUDInfection::showState() {
    constexpr float eventShown = 5, victoryShown = 3;    // seconds
    if (rules_->isRunning())
        showBanner(Localize::roundEvent[static_cast<size_t>(rules_->eventNum())], "red", eventShown);
    else if (rules_->isOver() && !banner->isSwitchedOn())
        showBanner(Localize::winnerTeamText[static_cast<size_t>(rules_->winner())], rules_->winner() == 0 ? "red" : "blue",
                   victoryShown);
}

void HUDInfection::showBanner(const std::string& text, Name look, float seconds) {
    bannerText->setText(text);
    bannerGround->setSprite(look);
    banner->setActive(true);
    bannerUntil_ = gameTime() + seconds;
}

// The panic line beats as fast as the heart.
void HUDInfection::showPanic(const PlayerScript& avatar) {
    const Ref<Terror> terror = avatar.get<Terror>();
    if (!terror) return;
    constexpr float calmBeat = 1.1f, fastBeat = 2.4f;    // beats a second
    panicTex->setValue(terror->panic());
    const float beat = gameTime() * (avatar.showPanic ? fastBeat : calmBeat);
    const float pulse = std::max(0.f, 1 - 2 * (beat - std::floor(beat)));
    panicTween->setActive(avatar.showPanic);
    if (const Ref<Widget> glow = panicTween->get<Widget>()) glow->setAlpha(0.35f + 0.65f * pulse);
}

void HUDInfection::showBoss() {
    const int event = rules_->eventNum(), team = event == HideController::superZombie ? 0 : 1;
    Ref<PlayerScript> found;
    for (const PlayerInfo& row : Tess::BCS->playersInfo) {
        if (row.ps && row.ps->super && !row.ps->dead && !row.ps->isOwn() && row.ps->team == team) found = row.ps;
    }
    const bool isSpecial = rules_->isRunning() && event != HideController::standard;
    boss->setActive(isSpecial && !banner->isSwitchedOn());    // phones have one place for both
    eventIcon->setSprite(event == HideController::superZombie ? "zombie" : "crown");
    eventText->setText(Localize::roundEvent[static_cast<size_t>(event)]);
    eventText->object().setActive(!found || !Zoom::forFingers);    // phones have no room for text and name
    for (const Ref<Label>& part : {bossName, bossHealth}) part->object().setActive(bool(found));
    if (!found) return;
    const int most = std::max(found->maxHealth, 1);
    bossName->setText(found->playerName);
    bossHealth->setText(std::to_string((found->health * 100 + most - 1) / most) + '%');
}

// The offer of a second life

void RespBannerZombie::describe(Describe<RespBannerZombie>& banner) {
    banner.field("canResp", &RespBannerZombie::canResp)
        .field("countLabel", &RespBannerZombie::countLabel)
        .method("onRespawnToZombie", &RespBannerZombie::onRespawnToZombie);
}

static Ref<HideController> infection() { return Tess::BCS ? Tess::BCS->gameTypeController.as<HideController>() : nullptr; }

bool RespBannerZombie::isOffered() const {
    const Ref<HideController> rules = infection();
    const Ref<PlayerScript> avatar = Tess::BCS ? Tess::BCS->ps : nullptr;
    return rules && avatar && rules->isRunning() && rules->event().canRespawn && !notResp && avatar->dead &&
           !avatar->escaped && !avatar->onlooker && avatar->isZombie() && gameTime() >= avatar->nextRespawnTime &&
           Tess::GPS->inventarItems[secondLife] > 0;
}

void RespBannerZombie::update() {
    if (const Ref<HideController> rules = infection(); rules && !rules->isRunning()) notResp = false;
    const bool shown = isOffered();
    canResp->setActive(shown);
    if (!shown) return;
    countLabel->setText(std::to_string(Tess::GPS->inventarItems[secondLife]));
    if (TessInput::GetKeyDown(Key::E)) onRespawnToZombie();
}

void RespBannerZombie::onRespawnToZombie() {
    if (!isOffered()) return;
    notResp = true;
    Tess::IS->UseItem(secondLife);
    Tess::BCS->ps->SendSetTeam(0, true, false, false, false);
}

}
