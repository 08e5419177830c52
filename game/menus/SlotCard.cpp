#include "game/menus/SlotCard.h"

#include "engine/base/format.h"
#include "engine/ui/Tween.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/menus/valueRow.h"
#include "game/server/GameParamsScript.h"
#include "game/server/InventoryScript.h"
#include "game/ui/pictures.h"

#include <cmath>

namespace tess {

namespace {

using Effects = CardsParamObj::Effects;

struct Kind {
    const char *icon, *name, *unit;
};
// Icons and names in the order of TypeBuffs.
constexpr Kind kinds[] = {{"heart", "Health", ""},
                          {"sharp_rounds", "Shots", ""},
                          {"strong_arm", "Blows", ""},
                          {"spare_clips", "Ammunition", ""},
                          {"steady_hand", "Accuracy", ""},
                          {"quick_hands", "Rate of fire", ""},
                          {"knife", "Rate of blows", ""},
                          {"speed", "Speed", ""},
                          {"springs", "Jump", ""},
                          {"heart", "Health", ""},
                          {"grenade", "Damage", ""},
                          {"toxic_cloud", "Hurts every", "s"},
                          {"wall_runner", "Next jump after", "s"},
                          {"wide_swing", "Reach", "m"},
                          {"zombie", "Infection", "%"},
                          {"vest", "Body", ""},
                          {"hard_hat", "Head", ""},
                          {"grenade", "Grenades", ""},
                          {"soft_landing", "Falls", ""},
                          {"speed", "Speed when hit", ""},
                          {"fast_return", "Return", ""}};
static_assert(std::size(kinds) == static_cast<size_t>(CardsParamObj::TypeBuffs::RespawnTime) + 1);

const CardsParamObj& recordOf(int card) { return *Tess::IS->cardParams[card]; }
std::string number(float value) { return shortest(std::round(value * 10) / 10); }

std::string valueOf(const Effects& effect, int level, int steps) {
    const float value = LevelRange::GetImpactFromLevel(effect.startVallue, effect.finishVallue, level, steps);
    if (effect.mul) return number(value * 100) + "%";
    const std::string unit = kinds[static_cast<size_t>(effect.Buff)].unit;
    return number(value) + (unit.size() > 0 && unit != "%" ? " " + Localize::T(unit) : unit);
}

std::string secondsOf(float first, float last, int level, int steps) {
    return number(LevelRange::GetImpactFromLevel(first, last, level, steps)) + " " + Localize::T("s");
}

bool worksFor(const CardsParamObj& card, CardsParamObj::RestrictionType side) {
    return std::ranges::any_of(card.effects, [&](const Effects& effect) {
        return effect.restrictionType == side || effect.restrictionType == CardsParamObj::RestrictionType::All;
    });
}

constexpr const char* rarityNames[] = {"common", "rare", "legendary", "unique"};
Name rarityFrame(const CardsParamObj& card) { return rarityNames[static_cast<size_t>(card.rarityType)]; }

std::string wearersOf(const CardsParamObj& card) {
    using enum CardsParamObj::RestrictionType;
    const bool zombies = worksFor(card, Zombie), people = worksFor(card, People);
    return zombies && people ? Localize::T("For all") : people ? Localize::T("For people") : Localize::T("For zombies");
}

}

std::string rarityOfCard(int card) {
    constexpr const char* names[] = {"Common", "Rare", "Legendary", "Unique"};
    return Localize::T(names[static_cast<size_t>(recordOf(card).rarityType)]);
}

void SpecificationsSkills::describe(Describe<SpecificationsSkills>& info) {
    info.field("showsNext", &SpecificationsSkills::showsNext)
        .field("rows", &SpecificationsSkills::rows)
        .field("title", &SpecificationsSkills::title)
        .field("rarity", &SpecificationsSkills::rarity)
        .field("whom", &SpecificationsSkills::whom)
        .field("info", &SpecificationsSkills::info);
}

void SpecificationsSkills::show(size_t row, Name icon, const std::string& name, const std::string& value,
                                const std::string& next) {
    if (row >= rows.size()) return;
    rows[row]->setActive(true);
    showValue(*rows[row], icon, Localize::T(name), value, next == value || !showsNext ? "" : "[58C96B]› " + next + "[-]");
}

// Shows a card. `steps` is the number of levels, which is higher for a character's own card.
void SpecificationsSkills::Fill(int card, int level, int steps) {
    const CardsParamObj& record = recordOf(card);
    title->setText(Localize::cards_name[card]);
    whom->setText(wearersOf(record));
    rarity->setText(rarityOfCard(card));
    if (rarity) rarity->above().as<Sprite>()->setSprite(rarityFrame(record));
    const int next = std::min(level + 1, steps);
    size_t row = 0;
    std::string last;
    for (const Effects& effect : record.effects) {
        const Kind& kind = kinds[static_cast<size_t>(effect.Buff)];
        const std::string value = valueOf(effect, level, steps);
        if (std::exchange(last, kind.name + value) == kind.name + value) continue;    // listed for the other side already
        const int item = effect.item ? effect.item->id : -1;
        show(row++, item < 0 ? Name(kind.icon) : pictureOf({InventarType::items, item}),
             item < 0 ? kind.name : Localize::gameItemsNames[item], value, valueOf(effect, next, steps));
    }
    const Effects& first = record.effects[0];
    auto showTime = [&](const char* icon, size_t text, float from, float to) {
        if (from > 0)
            show(row++, icon, Localize::card_specifications[text], secondsOf(from, to, level, steps),
                 secondsOf(from, to, next, steps));
    };
    showTime("clock", 1, first.startTimer, first.finishTimer);
    showTime("again", 0, first.startCooldown, first.finishCooldown);
    for (; row < rows.size(); ++row) rows[row]->setActive(false);
    info->setText(Localize::cards_description[card]);
}

Routine turnOver(Ref<Object> card, std::function<void()> change) {
    constexpr float half = 0.08f;
    const Vector3 scale = card->transform().localScale();
    TweenScale::begin(*card, half, {0.02f, scale.y, 1});
    co_await realSeconds(half);
    change();
    TweenScale::begin(*card, half, {scale.y, scale.y, 1});
}

void SlotCard::describe(Describe<SlotCard>& card) {
    card.field("face", &SlotCard::face)
        .field("back", &SlotCard::back)
        .field("notUse", &SlotCard::notUse)
        .field("empty", &SlotCard::empty)
        .field("name", &SlotCard::name)
        .field("about", &SlotCard::about)
        .field("countLabel", &SlotCard::countLabel)
        .field("rang", &SlotCard::rang)
        .field("icon", &SlotCard::icon)
        .field("ground", &SlotCard::ground)
        .field("skulls", &SlotCard::skulls)
        .field("restriction", &SlotCard::restriction)
        .field("info", &SlotCard::info)
        .field("index", &SlotCard::index)
        .field("lvl", &SlotCard::lvl)
        .field("slot", &SlotCard::slot)
        .field("onClick", &SlotCard::onClick)
        .method("OnClick", &SlotCard::click)
        .method("ShowInfo", &SlotCard::ShowInfo);
}

void SlotCard::FillCard(int card, int level, bool owned, int count) {
    index = card;
    lvl = level;
    const CardsParamObj& record = recordOf(card);
    const bool isOwn = record.rarityType == cardsTypeRarity::Unique;
    const int steps = isOwn ? PlayerGoods::characterTopLevel : CardProgress::topLevel;
    const std::string rarity = rarityNames[static_cast<size_t>(record.rarityType)];
    rang->setSprite("card_" + rarity);
    ground->setSprite("art_" + rarity);
    name->setText(Localize::cards_name[card]);
    about->setText(Localize::cards_name[card]);
    icon->setSprite(pictureOfCard(card));
    FillSkulls(level * CardProgress::topLevel / steps);
    for (size_t side = 0; side < restriction.size(); ++side) {
        constexpr float pale = 0.2f;
        restriction[side]->setAlpha(worksFor(record, static_cast<CardsParamObj::RestrictionType>(side)) ? 1 : pale);
    }
    if (owned && count == 0) count = Tess::GPS->CardCount(card, level);
    showCount(count);
    if (info) info->Fill(card, level, steps);
    empty->object().setActive(false);
    face->setActive(!back || !back->isSwitchedOn());
}

void SlotCard::ResetCard() {
    index = -1;
    lvl = 0;
    rang->setSprite("card_none");
    showCount(0);
    face->setActive(false);
    if (back) back->setActive(false);
    empty->object().setActive(true);
}

void SlotCard::showCount(int count) {
    if (!countLabel) return;
    countLabel->setText(std::to_string(count));
    countLabel->object().parent()->setActive(count > 1);
}

void SlotCard::setOpen(bool isOpen) {
    isOpen_ = isOpen;
    empty->setSprite(isOpen ? "plus" : "lock");
}

void SlotCard::FillSkulls(int level) {
    for (size_t i = 0; i < skulls.size(); ++i) skulls[i]->setSprite(static_cast<int>(i) <= level ? "level" : "level_free");
}

void SlotCard::ShowInfo() {
    if (index < 0 || !back) return;
    startRoutine(turnOver(owner(), [card = Ref(*this), toBack = face->isSwitchedOn()] {
        card->face->setActive(!toBack);
        card->back->setActive(toBack);
    }));
}

void SlotCard::click() {
    if (!onClick.isValid()) return ShowInfo();
    runAsCurrent(current, *this, onClick);
}

}
