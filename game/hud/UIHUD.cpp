#include "game/hud/UIHUD.h"

#include "engine/input/TouchController.h"
#include "engine/ui/Grid.h"
#include "engine/ui/UiRoot.h"
#include "engine/ui/Zoom.h"
#include "game/catalogue/WeaponParamsObj.h"
#include "game/core/ClientRoot.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/hud/ActiveAbility.h"
#include "game/hud/HUDChat.h"
#include "game/hud/HUDCrosshair.h"
#include "game/hud/hudValues.h"
#include "game/player/CardsReader.h"
#include "game/player/ControlsConfig.h"
#include "game/player/PlayerScript.h"
#include "game/player/TessInput.h"
#include "game/rules/Battle.h"
#include "game/rules/GameTypeControllerBase.h"
#include "game/server/GameParamsScript.h"
#include "game/ui/SystemMessages.h"
#include "game/ui/Tes2UI.h"
#include "game/ui/pictures.h"
#include "game/vehicles/SimpleTurelScript.h"

#include <algorithm>
#include <cmath>

namespace tess {

namespace {

constexpr float activityShown = 0.3f;    // seconds; a possible action is sent in each frame

}

UIHUD::UIHUD() = default;
UIHUD::~UIHUD() = default;

void UIHUD::describe(Describe<UIHUD>& hud) {
    hud.field("crosshair", &UIHUD::crosshair)
        .field("aim", &UIHUD::aim)
        .field("fight", &UIHUD::fight)
        .field("hp", &UIHUD::hp)
        .field("ammoGo", &UIHUD::ammoGo)
        .field("ammo", &UIHUD::ammo)
        .field("recharge", &UIHUD::recharge)
        .field("rechargeFill", &UIHUD::rechargeFill)
        .field("frags", &UIHUD::frags)
        .field("weapons", &UIHUD::weapons)
        .field("ability", &UIHUD::ability)
        .field("activityProgress", &UIHUD::activityProgress)
        .field("sm", &UIHUD::sm)
        .field("timer", &UIHUD::timer)
        .field("chat", &UIHUD::chat)
        .field("chatInput", &UIHUD::chatInput)
        .field("score", &UIHUD::score)
        .field("waitLabel", &UIHUD::waitLabel)
        .field("waitReason", &UIHUD::waitReason)
        .field("activity", &UIHUD::activity)
        .field("activityMessage", &UIHUD::activityMessage)
        .field("activityKey", &UIHUD::activityKey)
        .field("sides", &UIHUD::sides)
        .field("twoHandedGO", &UIHUD::twoHandedGO)
        .field("fire", &UIHUD::fire)
        .field("ButtonNamesFire", &UIHUD::ButtonNamesFire)
        .field("reload", &UIHUD::reload)
        .field("useActivity", &UIHUD::useActivity)
        .field("fireSniper", &UIHUD::fireSniper)
        .field("zoom", &UIHUD::zoom)
        .field("touchChange", &UIHUD::touchChange)
        .field("jump", &UIHUD::jump)
        .field("touchDown", &UIHUD::touchDown)
        .field("dragControls", &UIHUD::dragControls)
        .method("ApplyConfig", &UIHUD::ApplyConfig);
}

bool UIHUD::isVisible() const { return object().isSwitchedOn(); }
void UIHUD::setVisible(bool on) {
    object().setActive(on);
    if (!on && score) score->setActive(false);
}

void UIHUD::battleBegan() {
    for (const Ref<Object>& part : {timer->owner(), score, recharge, aim->owner()}) {
        if (part) part->setActive(false);
    }
    fightShown(false);
}

void UIHUD::placeControls() { startRoutine(ControlsConfig::ReadWhenShown(dragControls, isLeftHanded_)); }

// Where all players fight against monsters, they don't compete for kills.
void UIHUD::avatarEntered() {
    fightShown(true);
    if (Tess::BCS->gameMode == GameMode::cooperative) frags->object().parent()->setActive(false);
}

void UIHUD::fightShown(bool on) {
    if (fight) fight->setActive(on);
    if (on && isLive()) placeControls();
    if (!on && aim) aim->object().setActive(false);
}

void UIHUD::showClock(int seconds, Color color) {
    if (!timer) return;
    timer->object().setActive(true);
    timer->setTimer(seconds);
    timer->setColor(color);
}

void UIHUD::timeLeft(int seconds) {
    constexpr int last = 30;
    showClock(seconds, seconds <= last && seconds != notBegun ? Color(1, 0.7f, 0.2f, 1) : Color(1));
}
void UIHUD::fuseBurns(int seconds) { showClock(seconds, colorOf(0)); }

Color UIHUD::colorOf(int team) {
    const bool isKnown = Tess::BCS && team >= 0 && static_cast<size_t>(team) < Tess::BCS->teamColor.size();
    return isKnown ? Tess::BCS->teamColor[team] : Color(1);
}

void UIHUD::message(const std::string& text, float seconds) {
    if (sm) sm->ShowMessage(text, Color(1), seconds);
}

void UIHUD::messageOf(int team, const std::string& text, float seconds) {
    if (sm) sm->ShowMessage(text, colorOf(team), seconds);
}

void UIHUD::SetLeftHandedMode(bool lefthanded) {
    // An inactive display has no place yet, so it is mirrored after its activation.
    isMirrored_.resize(sides.size());
    for (size_t i = 0; i < sides.size(); ++i) {
        if (!sides[i]->isLive() || isMirrored_[i] == lefthanded) continue;
        isMirrored_[i] = lefthanded;
        sides[i]->mirror();
        const Ref<Grid> lines = sides[i]->get<Grid>();
        if (lines && lines->align() != Align::center)
            lines->setAlign(lines->align() == Align::left ? Align::right : Align::left);
    }
    if (std::exchange(isLeftHanded_, lefthanded) == lefthanded) return;
    if (Tess::BCS && Tess::BCS->tc) Tess::BCS->tc->leftHanded = lefthanded;
    for (const Object* child : twoHandedGO ? twoHandedGO->children() : std::vector<Object*>())
        child->get<Widget>()->mirror();
    if (chat) chat->textLabel->setAlign(lefthanded ? Align::right : Align::left);
    if (isLive()) placeControls();
}

void UIHUD::mayDo(const std::string& text, const std::string& key) {
    if (!activityMessage) return;
    if (activityMessageTime < gameTime() || activityMessage->text() != text) activityBegan_ = gameTime();
    activityMessage->setText(text);
    if (activityKey) activityKey->setText(key);
    activityMessageTime = gameTime() + activityShown;
    showActivity();
}

// The progress bar has the colour of the player's side.
void UIHUD::goesOn(const std::string& text, float gone, float seconds) {
    if (!activityProgress) return;
    activityProgress->format = text;
    activityProgress->showOneMinus = true;
    activityProgress->setMaxvalue(seconds);
    activityProgress->setValue(gone);
    activityProgress->bar->bar->setColor(colorOf(Tess::BCS->ps ? Tess::BCS->ps->team : -1));
    ActivityProgress();
}

void UIHUD::showActivity() {
    constexpr float readFor = 4;    // seconds; then a rider's help would only hide the road
    const bool isPossible = activityMessageTime >= gameTime(), runs = activityProgressTime >= gameTime();
    const bool isRiding = Tess::BCS && Tess::BCS->ps && Tess::BCS->ps->isSeated;
    const bool isTold = isPossible && (!isRiding || gameTime() < activityBegan_ + readFor);
    if (activity) activity->setActive(isTold || runs);
    if (activityMessage) activityMessage->object().setActive(isTold);
    if (activityKey) activityKey->object().parent()->setActive(isTold && !(twoHandedGO && twoHandedGO->isActive()));
    if (useActivity) useActivity->setActive(isPossible);
    if (!activityProgress) return;
    activityProgress->object().setActive(runs);
    activityProgress->label->object().setActive(runs);
}

void UIHUD::cardsChanged() {
    const Ref<PlayerScript> avatar = Tess::BCS ? Tess::BCS->ps : nullptr;
    const auto worn = CardsReader::wornCards(Tess::GPS ? Tess::GPS->shownCharacter() : -1, false);
    for (size_t i = 0; i < ability.size(); ++i) {
        const bool isThere = avatar && i < avatar->slots.size() && !avatar->slots[i].activeEffects.empty();
        ability[i]->object().setActive(isThere);
        ability[i]->index = static_cast<int>(i);
        if (isThere) ability[i]->icon->setSprite(pictureOfCard(worn[i].index));
    }
}

void UIHUD::ShowWeaponsSelect() {
    constexpr float shownFor = 5;
    _hideWeapon = gameTime() + shownFor;
    if (weapons) weapons->setActive(true);
}

void UIHUD::ActivityProgress() {
    activityProgressTime = gameTime() + activityShown;
    activityBegan_ = gameTime();    // the help stays as long as its action goes on
    showActivity();
}

void UIHUD::ApplyConfig() { ControlsConfig::Read(dragControls, isLeftHanded_); }

void UIHUD::update() {
    if (weapons && _hideWeapon < gameTime()) weapons->setActive(false);
    showActivity();
    if (Tess::OH) SetLeftHandedMode(Tess::OH->lefthanded);
    const bool isAlone = Tess::BCS && Tess::BCS->tutorialGO;
    const bool chats = !isAlone && (!Tess::OH || !Tess::OH->hideChat);
    if (chat) chat->object().setActive(chats);
    if (chatInput) chatInput->setActive(chats);
    if (score) score->setActive(TessInput::GetKey(Key::Tab));
    const bool isCovered = (score && score->isActive()) || Tes2UI::currentMenu() || ModalPanel::currentDialog();
    get<Panel>()->setAlpha(isCovered ? 0 : 1);    // the display is hidden behind menus and dialogs
    if (!Tess::BCS || !Tess::BCS->ps) return;
    const PlayerScript& avatar = *Tess::BCS->ps;
    if (avatar.takesInput() && !Tess::BCS->isChatting && TessInput::GetKeyDown(Key::C)) ShowWeaponsSelect();
    hp->setMaxvalue(static_cast<float>(avatar.maxHealth));
    hp->setValue(static_cast<float>(avatar.health));
    frags->setText(std::to_string(avatar.frags));
    showAmmo();
    showTouchButtons();
    showWait();

    const WeaponParamsObj* weapon = avatar.currentWeaponParams();
    if (aim) {
        aim->object().setActive(isScoped());
        // Keeps the scope square on screens of any shape.
        aim->setHeight(aim->width());
        aim->setMargins(0, 0, Length(0.5f, -aim->width() / 2), {});
    }
    if (!crosshair) return;
    crosshair->object().setActive(!avatar.dead && !avatar.aimsGun() && !(weapon && weapon->sniper));
    const float halfScreen = (UiRoot::current() ? UiRoot::current()->size().y : 600) / 2 / Zoom::at(object());
    crosshair->spread =
        std::tan(glm::radians(avatar.shotSpread())) / std::tan(glm::radians(avatar.fieldOfView / 2)) * halfScreen;
}

bool UIHUD::isScoped() {
    const PlayerScript& avatar = *Tess::BCS->ps;
    const WeaponParamsObj* weapon = avatar.currentWeaponParams();
    return avatar.aimMode() && weapon && weapon->sniper && !avatar.dead;
}

void UIHUD::showAmmo() {
    const PlayerScript& avatar = *Tess::BCS->ps;
    const WeaponParamsObj* weapon = avatar.currentWeaponParams();
    const bool isLoaded = weapon && weapon->UsingBullets > 0;
    const bool isForFingers = twoHandedGO && twoHandedGO->isActive();    // the reload button shows the rounds
    if (ammoGo) ammoGo->setActive(isLoaded && !isForFingers);
    if (reload) reload->object().setActive(isLoaded);
    if (isLoaded) {
        const std::string rounds = std::to_string(avatar.clips[avatar.currentWeapon]);
        const std::string reserve = avatar.hasLimitedAmmo() ? std::to_string(avatar.bullets[avatar.currentWeapon]) : "∞";
        ammo->label->setText(rounds);
        ammo->labeltotal->setText("/ " + reserve);
        ammo->sprite->setSprite(pictureOf({InventarType::weapons, avatar.currentWeapon}));
        reload->label->setText(rounds);
        reload->labeltotal->setText(reserve);
    }
    const bool strikes = weapon && weapon->weaponGroup == WeaponGroup::melee;
    const size_t hand = avatar.dead ? 3 : avatar.isZombie() ? 2 : strikes ? 0 : 1;
    if (hand < ButtonNamesFire.size()) fire->setSprite(ButtonNamesFire[hand]);
    if (recharge) recharge->setActive(avatar.rechargingWeapon);
    rechargeFill->setFill(avatar.rechargeProgress());
}

// Phones show no buttons that do nothing at the moment. The tutorial has an order of its own.
void UIHUD::showTouchButtons() {
    const PlayerScript& avatar = *Tess::BCS->ps;
    if (Tess::BCS->tutorialGO || !twoHandedGO || !twoHandedGO->isActive()) return;
    const auto isAtMountedGun = [&] {
        return std::ranges::any_of(world().all<SimpleTurelScript>(),
                                   [&](const auto& gun) { return gun->driverOf(0) == Tess::BCS->ps; });
    };
    const WeaponParamsObj* weapon = avatar.currentWeaponParams();
    const bool isFree = !avatar.dead && !avatar.isHide && !avatar.isSeated;
    fire->object().parent()->setActive(isFree || avatar.dead || (avatar.isSeated && isAtMountedGun()));
    fireSniper->setActive(isScoped());
    zoom->setActive(isFree && weapon && weapon->UsingBullets > 0);
    touchChange->setActive(isFree && weapon && !avatar.isZombie());
    jump->setActive(isFree);
    touchDown->setActive(isFree);
}

// Shows the time until the next life.
void UIHUD::showWait() {
    const PlayerScript& avatar = *Tess::BCS->ps;
    if (!waitLabel) return;
    const int left = static_cast<int>(std::ceil(avatar.nextRespawnTime - gameTime()));
    const std::optional<int> next = rules().teamOfNextLife(avatar);
    waitLabel->object().parent()->setActive(avatar.dead && left > 0 && next);
    waitReason->setText(next.value_or(avatar.team) == avatar.team ? Localize::ui_backIn : Localize::ui_turnsIn);
    waitLabel->setText(std::to_string(std::max(left, 0)));
}

}
