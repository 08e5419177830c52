#include "game/menus/GloryMenu.h"

#include "engine/base/Clock.h"
#include "engine/base/Settings.h"
#include "engine/base/format.h"
#include "engine/graphics/Screen.h"
#include "engine/ui/events.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/menus/FieldCardsParent.h"
#include "game/menus/MainMenu.h"
#include "game/menus/OpenChestDialog.h"
#include "game/menus/arrivals.h"
#include "game/server/GameParamsScript.h"
#include "game/server/ResourceManager.h"
#include "game/server/ServerScript.h"
#include "game/ui/pictures.h"

#include <cmath>

namespace tess {

std::string nameOf(const GloryReward& reward) {
    if (reward.money > 0) return formatText(Localize::T("{0} coins"), reward.money);
    return (reward.thing.is(InventarType::character) ? Localize::characterName : Localize::gameItemsNames)[reward.thing.Num];
}

void showPicture(const GloryReward& reward, Image& portrait, Sprite& icon) {
    const bool isCharacter = reward.thing.is(InventarType::character);
    portrait.setTexture(isCharacter ? Tess::RM().portraitOf(reward.thing.Num) : nullptr);
    icon.setSprite(isCharacter ? Name() : pictureOf(reward.money > 0 ? FastInventar(InventarType::money, 0) : reward.thing));
}

void NextGlory::describe(Describe<NextGlory>& next) {
    next.field("portrait", &NextGlory::portrait)
        .field("icon", &NextGlory::icon)
        .field("ground", &NextGlory::ground)
        .field("title", &NextGlory::title)
        .field("state", &NextGlory::state);
}

void NextGlory::enabled() {
    if (!Tess::GPS) return;
    Tess::GPS->CalcNextGlory();    // the player may have got a character since the last call
    const GameParamsScript& profile = *Tess::GPS;
    const List<GloryReward> track = profile.GloryTrack();
    const auto next = std::ranges::find(track, profile.nextGloryOpen, &GloryReward::threshold);
    reward_ = next == track.end() ? GloryReward() : *next;
    const bool isLeft = reward_.threshold > 0, isReached = isLeft && profile.glory >= reward_.threshold;
    title->setText(isLeft ? nameOf(reward_) : Localize::T("All rewards are yours"));
    state->setText(!isLeft     ? ""
                   : isReached ? "[58C96B]" + Localize::T("Take it") + "[-]"
                               : formatText(Localize::T("{0} glory to go"), reward_.threshold - profile.glory));
    ground->setSprite(isReached ? "reward" : "tile");
}

// Tries again in each frame, because the picture may be loaded later.
void NextGlory::update() {
    if (reward_.threshold > 0) showPicture(reward_, *portrait, *icon);
}

void BonusGlory::describe(Describe<BonusGlory>& bonus) {
    bonus.field("portrait", &BonusGlory::portrait)
        .field("icon", &BonusGlory::icon)
        .field("bar", &BonusGlory::bar)
        .field("title", &BonusGlory::title)
        .field("state", &BonusGlory::state)
        .field("labelGlory", &BonusGlory::labelGlory)
        .field("ok", &BonusGlory::ok)
        .field("locked", &BonusGlory::locked)
        .field("here", &BonusGlory::here)
        .field("gloryScore", &BonusGlory::gloryScore)
        .field("take", &BonusGlory::take)
        .method("OnOpen", &BonusGlory::OnOpen);
}

void BonusGlory::Fill(const GloryReward& reward, int thresholdBefore) {
    reward_ = reward;
    before_ = thresholdBefore;
    title->setText(nameOf(reward));
    labelGlory->setText(std::to_string(reward.threshold));
}

bool BonusGlory::canOpen() const {
    const GameParamsScript& profile = *Tess::GPS;
    return reward_.threshold == profile.nextGloryOpen && profile.glory >= reward_.threshold;
}

void BonusGlory::update() {
    if (!Tess::GPS) return;
    const GameParamsScript& profile = *Tess::GPS;
    showPicture(reward_, *portrait, *icon);
    const int glory = profile.glory, threshold = reward_.threshold;
    const bool isOwned = reward_.thing.is(InventarType::character) && profile.playerCharacters[reward_.thing.Num] > 0;
    const bool isTaken = threshold < profile.nextGloryOpen || isOwned, isReached = glory >= threshold, isNext = canOpen();
    ok->setActive(isTaken);
    locked->setActive(!isTaken && !isReached);
    take->object().setActive(isNext);
    take->setEnabled(!Tess::SS->isAwaited(wishFor("chest", -1)));
    state->object().setActive(!isNext);
    state->setText(isTaken     ? Localize::T("Taken")
                   : isReached ? Localize::T("Take the one before it first")
                               : formatText(Localize::T("{0} glory to go"), threshold - glory));
    get<Sprite>()->setSprite(isNext ? "reward" : "card");
    constexpr float larger = 0.03f, beat = 4;
    const float size = isNext ? 1 + larger * std::abs(std::sin(beat * gameTime() / 2)) : 1;
    object().transform().setLocalScale({size, size, 1});
    const float part = static_cast<float>(glory - before_) / static_cast<float>(threshold - before_);
    bar->setFill(clamp01(part));
    const bool isHere = part >= 0 && part < 1;
    here->setActive(isHere);
    if (!isHere) return;
    gloryScore->setText(formatText(Localize::T("You: {0}"), glory));
    Transform& mark = here->transform();
    const float width = bar->width();
    mark.setLocalPosition({(part - 0.5f) * width, mark.localPosition().y, 0});
}

void BonusGlory::OnOpen() {
    if (!canOpen()) return;
    const std::string gift = reward_.thing.is(InventarType::items) ? "" : nameOf(reward_);
    Tess::GPS->TakeGloryReward(reward_, {*Tess::GPS, [gift](const std::optional<ChestContent>& content) {
                                             if (!content) return FieldCardsParent::tellRefusal();
                                             MainMenu::showRate = true;
                                             arrivals::show([=] { OpenChestDialog::showContent(*content, gift); });
                                         }});
}

void GoToGlory::describe(Describe<GoToGlory>& prompt) {
    prompt.field("nikName", &GoToGlory::nikName)
        .field("glory", &GoToGlory::glory)
        .method("UpdateName", &GoToGlory::UpdateName);
}

void GoToGlory::enabled() {
    if (!Tess::GPS) return;
    nikName->setText(Tess::GPS->playerName);
    glory->setText(std::to_string(Tess::GPS->glory));
}

void GloryMenu::describe(Describe<GloryMenu>& menu) {
    menu.field("grid", &GloryMenu::grid)
        .field("bonusTemplate", &GloryMenu::bonusTemplate)
        .field("centr", &GloryMenu::centr)
        .field("toLeft", &GloryMenu::toLeft)
        .field("toRight", &GloryMenu::toRight)
        .field("gloryScore", &GloryMenu::gloryScore)
        .method("MoveToNext", &GloryMenu::MoveToNext);
}

void GloryMenu::enabled() {
    if (!Tess::GPS) return;
    Tess::GPS->CalcNextGlory();
    if (grid->items().empty()) {
        int before = 0;
        for (const GloryReward& reward : Tess::GPS->GloryTrack()) {
            Ref<BonusGlory> tile = copy(bonusTemplate, grid->object()).get<BonusGlory>();
            tile->object().setName("reward" + std::to_string(reward.threshold));
            tile->Fill(reward, before);
            before = reward.threshold;
        }
    }
    gloryScore->setText(std::to_string(Tess::GPS->glory));
    if (Ref<Object> prompt = Tes2Menu::instance()->head->GoToGlory) prompt->setActive(false);
    shownFrames_ = 0;
    step_ = Tess::GPS->nextGloryOpen;
}

void GloryMenu::disabled() {
    if (settings().getInt("GoToGlory") != 0) return;
    settings().set("GoToGlory", 1);
    MainMenu::showRate = true;
}

Ref<BonusGlory> GloryMenu::next() const {
    for (const Ref<Object>& tile : grid->items()) {
        Ref<BonusGlory> bonus = tile->get<BonusGlory>();
        if (bonus->reward().threshold >= Tess::GPS->nextGloryOpen) return bonus;
    }
    return {};
}

void GloryMenu::update() {
    const Ref<BonusGlory> bonus = next();
    const int step = Tess::GPS->nextGloryOpen;
    const bool wasTaken = std::exchange(step_, step) != step;
    if (shownFrames_++ == 1 || wasTaken) MoveToNext();    // the places of the rewards are unknown in the first frame
    const auto middle = bonus && bonus->canOpen() ? ui::middleOf(*bonus->get<Widget>()) : std::nullopt;
    toLeft->setActive(middle && middle->x < 0);
    toRight->setActive(middle && middle->x > static_cast<float>(screen().width()));
}

void GloryMenu::MoveToNext() {
    if (Ref<BonusGlory> bonus = next()) centr->centerOn(bonus->object());
}

void GloryMenu::MoveToChar(int character) {
    for (const Ref<Object>& tile : grid->items()) {
        if (tile->get<BonusGlory>()->reward().thing == FastInventar(InventarType::character, character)) {
            shownFrames_ = 2;
            centr->centerOn(*tile);
        }
    }
}

}
