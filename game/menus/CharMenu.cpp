#include "game/menus/CharMenu.h"

#include "engine/base/format.h"
#include "engine/base/utf8.h"
#include "game/catalogue/ChestParamsObj.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/menus/GloryMenu.h"
#include "game/menus/MainMenu.h"
#include "game/menus/NewShopMenu.h"
#include "game/menus/SelectCardsMenu.h"
#include "game/menus/UpgradeCardsDialog.h"
#include "game/menus/menuFigures.h"
#include "game/menus/valueRow.h"
#include "game/platform/IPlatform.h"
#include "game/player/CardsReader.h"
#include "game/progress/PackBox.h"
#include "game/server/GameParamsScript.h"
#include "game/server/InventoryScript.h"
#include "game/server/ServerScript.h"
#include "game/ui/pictures.h"

namespace tess {

namespace {

constexpr int zombies = 0, people = 1;
enum Stat { health, gun, blow, infection, speed };

const CharacterParamsObj& recordOf(int character) { return *Tess::IS->characters[character]; }

// The value at this level, between those of the first and the last level.
float atLevel(const List<float>& range, int level) {
    return range.empty()
               ? 0
               : std::floor(LevelRange::GetImpactFromLevel(range[0], range.back(), level, PlayerGoods::characterTopLevel));
}

std::string change(float by, bool isGood, const char* unit = "") {
    if (by == 0) return "";
    return std::string(isGood ? "[58C96B]" : "[F0524F]") + (by > 0 ? "+" : "") + shortest(by) + unit + "[-]";
}

}

void CharMenu::describe(Describe<CharMenu>& menu) {
#define FIELD(name) menu.field(#name, &CharMenu::name)
    FIELD(selectedChar), FIELD(curentAppearance), FIELD(characterNameLabel), FIELD(description), FIELD(rarity), FIELD(stats),
        FIELD(teams), FIELD(lvlLabel), FIELD(experience), FIELD(skillAmount), FIELD(upgrade), FIELD(skills), FIELD(places),
        FIELD(upgradeButtons), FIELD(lookName), FIELD(looks), FIELD(apply), FIELD(find), FIELD(wardrobe), FIELD(buy);
#undef FIELD
    menu.method("onItemSelect", &CharMenu::onItemSelect)
        .method("OnTeamToggle", &CharMenu::OnTeamToggle)
        .method("ShowInfo", &CharMenu::ShowInfo)
        .method("OnInfo", &CharMenu::OnInfo)
        .method("OnUpgrade", &CharMenu::OnUpgrade)
        .method("OnSkill", &CharMenu::OnSkill)
        .method("OpenDialogUpgrade", &CharMenu::OpenDialogUpgrade)
        .method("OnRotationLeft", &CharMenu::OnRotationLeft)
        .method("OnRotationRight", &CharMenu::OnRotationRight)
        .method("onApplyClick", &CharMenu::onApplyClick)
        .method("onFindClick", &CharMenu::onFindClick)
        .method("onBuyClick", &CharMenu::onBuyClick)
        .method("WasBought", &CharMenu::WasBought);
}

Ref<MainMenu> CharMenu::menu() const { return Tes2Menu::instance().as<MainMenu>(); }
int CharMenu::team() const { return menu()->head->team; }

const AppearanceDescObj* CharMenu::look() const {
    const auto& looks = recordOf(selectedChar).appearanceObj;
    return static_cast<size_t>(curentAppearance) < looks.size() ? &*looks[curentAppearance] : nullptr;
}

void CharMenu::created() {
    charMenu = *this;
    figure_ = get<FigureStage>();
}

void CharMenu::enabled() {
    if (!Tess::GPS) return;
    Tess::SS->require("Assets2");
    onItemSelect(selectedChar < 0 ? Tess::GPS->shownCharacter() : selectedChar);
    menu()->head->takeNews(HeadPanel::characterNews);
}

void CharMenu::onItemSelect(int character) {
    selectedChar = character;
    characterNameLabel->setText(Localize::characterName[character]);
    description->setText(Localize::characterDescription[character]);
    const CharacterParamsObj& record = recordOf(character);
    const auto& names = Localize::ui_ChestName;
    const std::string rarities[] = {names[0], names[3], names[1], Localize::T("Mythical"), names[2]};
    rarity->setText(rarities[static_cast<size_t>(record.rarety)]);
    rarity->above()->setColor(Tess::IS->rarityColorChar[static_cast<size_t>(record.rarety)]);
    for (size_t side = 0; side < teams.size(); ++side) teams[side]->setValue(static_cast<int>(side) == team());
    object().sendDown("markCharacter", character);
    ApplyDress();
    CurentCharter(Tess::GPS->appearance[character]);
    FillSlots();
    fillLevel();
}

void CharMenu::OnTeamToggle() {
    if (!Toggle::current->value()) return;
    menu()->head->team = Toggle::current == teams[zombies] ? zombies : people;
    ApplyDress();
    SpecificationsFill();
}

void CharMenu::ShowInfo() {
    Tes2UI::MessageBox("[FFD24A]" + Localize::characterName[selectedChar] + "[-]\n" +
                       Localize::characterDescription[selectedChar]);
}

void CharMenu::OnInfo(int stat) {
    const bool hasGun = look() && look()->weapons.size() > 1;
    const std::string texts[] = {Localize::ui_info_Health, hasGun ? Localize::ui_info_Damage : Localize::ui_info_notWeapon,
                                 Localize::ui_info_DamageMeele,
                                 Localize::T("How likely this character is among the first zombies"),
                                 Localize::T("How far this character runs in a second")};
    Tes2UI::MessageBox(texts[stat]);
}

// Appearances

void CharMenu::CurentCharter(int appearance) {
    curentAppearance = appearance;
    figure_->turnTo(FigureStage::firstYaw);
    const int bought = boughtSkin();
    lookName->setText(bought >= 0 ? Localize::skinName[bought] : look() ? Localize::lookName[look()->id] : "");
    for (size_t i = 0; i < looks.size(); ++i)
        looks[i]->setColor(Look::current().colorOf(static_cast<int>(i) == appearance ? "amber" : "dim"));
    SpecificationsFill();
    ApplyButtonActive();
}

void CharMenu::ApplyDress() { menu()->DressToCharacters(team(), selectedChar, -1); }

void CharMenu::update() {
    if (selectedChar >= 0) figure_->show(curentAppearance);
}

int CharMenu::boughtSkin() const {
    return Tess::GPS->appearance[selectedChar] == curentAppearance ? Tess::GPS->boughtSkins[selectedChar] : -1;
}

PackInfo CharMenu::pack() const {
    const FastInventar shown(InventarType::characterSkin, look()->id);
    PackInfo found = PackBox::FindPackOfItem(shown);
    for (const PackInfo& pack : PackBox::list(false)) {
        if (pack.items[0] == shown) found = pack;
    }
    return found;
}

void CharMenu::ApplyButtonActive() {
    const bool isOwned = Tess::GPS->playerCharacters[selectedChar] > 0;
    const bool hasLook = look() && Tess::GPS->hasAppearance[look()->id] != 0;
    apply->object().setActive(isOwned && hasLook);
    const bool isChosen =
        Tess::GPS->playerCharacter == selectedChar && Tess::GPS->appearance[selectedChar] == curentAppearance;
    apply->setEnabled(!isChosen);
    apply->object().find("label")->get<Label>()->setText(formatText(
        Localize::T(isChosen ? "YOUR CHOICE: {0}" : "CHOOSE {0}"), upperCase(Localize::characterName[selectedChar])));
    find->object().setActive(!isOwned);
    wardrobe->setActive(isOwned);
    const bool isForSale = isOwned && look() && !hasLook && pack().id != 0 && Tess::SN->sellsPacks();
    buy->object().setActive(isForSale);
    if (!isForSale) return;
    buy->setGold(false);
    buy->setText(Tess::SN->MoneyNameForPack(pack()).value_or("?"));
}

void CharMenu::onApplyClick() {
    const ServerReply goHome(*this, [](const std::string&) { Tes2Menu::instance()->head->CloseAll(true); });
    // SetSelectCharacter() takes a bought skin off, and SetSkin() chooses the character in it.
    if (boughtSkin() >= 0) return Tess::SS->SetSkin(boughtSkin(), goHome);
    Tess::GPS->SetSelectCharacter(selectedChar, curentAppearance, goHome);
}

void CharMenu::onBuyClick() { Tess::SN->BuyPack(pack()); }

// Opens the glory track if the character is a reward there, otherwise the shop with its better chest.
void CharMenu::onFindClick() {
    const FastInventar wanted(InventarType::character, selectedChar);
    const List<GloryReward> track = Tess::GPS->GloryTrack();
    if (std::ranges::find(track, wanted, &GloryReward::thing) != track.end()) {
        if (Ref<GloryMenu> glory = menu()->OpenTab<GloryMenu>("Glory_menu")) glory->MoveToChar(selectedChar);
        return;
    }
    menu()->OpenTab("shop_menu");
    ConfirmBuyDialog::open({InventarType::items, rareChest});
}

// Qualities of the character

void CharMenu::SpecificationsFill() {
    const AppearanceDescObj* worn = look();
    if (!worn) return;
    const CharacterParamsObj& record = recordOf(selectedChar);
    const CharacterConfic cards = CardsReader::GetCardsInSlotsInCharMenu(selectedChar, team());
    using enum CardsParamObj::TypeBuffs;
    const int level = Tess::GPS->characterLvl[selectedChar];
    const bool isPerson = team() == people;

    const float life = atLevel(isPerson ? record.MaxHPPeople : record.MaxHPZombie, level),
                extraLife = std::floor(cards[AddHealth]);
    showValue(*stats[health], "heart", Localize::T("Health"), shortest(life), change(extraLife, extraLife > 0));
    auto showWeapon = [&](Stat row, size_t place, float bonus) {
        const bool hasIt = place < worn->weapons.size() && (isPerson || place == 0);
        stats[row]->setActive(hasIt);
        if (!hasIt) return;
        const WeaponParamsObj& weapon = *worn->weapons[place];
        const float damage = atLevel(weapon.Damage, level), extra = std::floor(bonus * damage);
        showValue(*stats[row], pictureOf({InventarType::weapons, weapon.id}), Localize::weaponNames[weapon.id],
                  shortest(damage), change(extra, extra > 0));
    };
    showWeapon(gun, 1, cards[AddDamage]);
    showWeapon(blow, 0, cards[AddDamageMelee]);
    stats[infection]->setActive(isPerson);
    const float chance = cards[ChanceInfection];
    showValue(*stats[infection], "skull", Localize::T("Infection"), shortest(record.chanceInfection) + "%",
              change(chance, chance < 0, "%"));
    showValue(*stats[speed], "speed", Localize::T("Speed"), shortest(record.speed[isPerson ? people : zombies]),
              change(cards[AddSpeed], cards[AddSpeed] > 0));
}

// Level

void CharMenu::fillLevel() {
    const GameParamsScript& profile = *Tess::GPS;
    const int level = profile.characterLvl[selectedChar];
    const bool isTop = level >= PlayerGoods::characterTopLevel, isOwned = profile.playerCharacters[selectedChar] > 0;
    const int has = profile.GetCurentExp(selectedChar), needs = isTop ? 0 : profile.xpFromLvl[level + 1];
    const bool canRise = isOwned && !isTop && has >= needs;
    lvlLabel->setText(formatText(Localize::T("Level {0}"), level + 1));
    experience->setText(isTop ? Localize::ui_max_lvl : std::to_string(has) + " / " + std::to_string(needs));
    skillAmount->setValue(isTop ? 1 : static_cast<float>(has) / static_cast<float>(needs));
    skillAmount->object().setActive(!canRise);
    upgrade->object().setActive(canRise);
    upgrade->offer(profile.GetPriceUpgardeCharacter(level), canRise && !Tess::SS->isAwaited(wishFor("level", selectedChar)));
}

void CharMenu::OnUpgrade() {
    if (!upgrade->isConfirmed()) return;
    const int price = Tess::GPS->GetPriceUpgardeCharacter(Tess::GPS->characterLvl[selectedChar]);
    Tess::GPS->CharacterUpgrade(selectedChar, price, {*this, [this](bool done) {
                                                          if (!done) FieldCardsParent::tellRefusal();
                                                          onItemSelect(selectedChar);
                                                      }});
    upgrade->get<Button>()->setEnabled(false);
}

// Cards

void CharMenu::FillSlots() {
    const GameParamsScript& profile = *Tess::GPS;
    const int level = profile.characterLvl[selectedChar];
    for (size_t place = 0; place < skills.size(); ++place) {
        const CardProgress& card = profile.usedCard[selectedChar][place];
        skills[place]->FillCard(card);
        skills[place]->slot = static_cast<int>(place);
        const int needed = place == 0 ? 0 : profile.needLvlForSkill[place - 1];
        const bool isOpen = place == 0 || (level >= needed && profile.playerCharacters[selectedChar] > 0);
        skills[place]->setOpen(isOpen);
        places[place]->setText(card     ? Localize::cards_name[card.index]
                               : isOpen ? Localize::T("Free place")
                                        : formatText(Localize::T("from level {0}"), needed + 1));
        const bool isBetter =
            place > 0 && card && card.levelCard < CardProgress::topLevel && profile.CardCount(card.index, 0) > 0;
        if (place > 0) upgradeButtons[place - 1]->setEnabled(isBetter);
        if (place > 0) upgradeButtons[place - 1]->object().setActive(isOpen);
    }
}

void CharMenu::OnSkill() {
    const SlotCard& pressed = *SlotCard::current;
    if (pressed.slot == 0) return OpenDialogUpgrade(0);
    if (!pressed.isOpen()) return;
    if (Ref<SelectCardsMenu> page = menu()->OpenTab<SelectCardsMenu>("Select_cards_menu"))
        page->OnSelectSlot(selectedChar, pressed.slot);
}

void CharMenu::OpenDialogUpgrade(int place) {
    Tes2UI::FindAndOpenDialog<UpgradeCardsDialog>("dialog_UpgradeCard")->FillSlot(selectedChar, place);
}

}
