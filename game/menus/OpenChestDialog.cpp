#include "game/menus/OpenChestDialog.h"

#include "engine/base/Clock.h"
#include "engine/base/format.h"
#include "engine/scene/World.h"
#include "engine/ui/Tween.h"
#include "game/catalogue/ChestParamsObj.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/menus/FieldCardsParent.h"
#include "game/menus/MainMenu.h"
#include "game/menus/ShowNewCardsDialog.h"
#include "game/menus/arrivals.h"
#include "game/server/GameParamsScript.h"
#include "game/server/InventoryScript.h"
#include "game/server/ResourceManager.h"

namespace tess {

namespace {

constexpr const char* frames[] = {"common", "rare", "legendary", "unique"};

int rarityOf(int card) { return static_cast<int>(Tess::IS->cardParams[card]->rarityType); }

}

void ChestFind::describe(Describe<ChestFind>& find) {
    find.field("card", &ChestFind::card)
        .field("coins", &ChestFind::coins)
        .field("character", &ChestFind::character)
        .field("amount", &ChestFind::amount)
        .field("name", &ChestFind::name)
        .field("owned", &ChestFind::owned)
        .field("portrait", &ChestFind::portrait);
}

void ChestFind::showMoney(int money) {
    card->object().setActive(false);
    character->setActive(false);
    coins->setActive(true);
    amount->setText(inThousands(money));
    owned->setText("");
}

void ChestFind::showCharacter(int number) {
    card->object().setActive(false);
    coins->setActive(false);
    character->setActive(true);
    name->setText(Localize::characterName[number]);
    portrait->setTexture(Tess::RM().portraitOf(number));
    owned->setText("");
}

void ChestFind::showCard(int number, bool isNew) {
    coins->setActive(false);
    character->setActive(false);
    card->object().setActive(true);
    card->FillCard(number, 0, false);
    owned->setText(isNew ? "[58C96B]" + Localize::T("New") + "[-]"
                         : formatText(Localize::T("You have {0}"), Tess::GPS->CardCount(number, 0)));
}

void OpenChestDialog::describe(Describe<OpenChestDialog>& dialog) {
#define FIELD(name) dialog.field(#name, &OpenChestDialog::name)
    FIELD(title), FIELD(about), FIELD(open), FIELD(close), FIELD(shown), FIELD(text), FIELD(rarity), FIELD(findName),
        FIELD(findAbout), FIELD(findNews), FIELD(strip), FIELD(goOn), FIELD(grid), FIELD(Bg), FIELD(rays),
        FIELD(stripTemplate), FIELD(findTemplate), FIELD(findSound), FIELD(rareSound);
#undef FIELD
    dialog.method("OnNextItem", &OpenChestDialog::OnNextItem);
}

size_t OpenChestDialog::things() const { return content_.character >= 0 ? 1 : (content_.money > 0) + content_.cards.size(); }

int OpenChestDialog::cardOf(size_t thing) const {
    const size_t coins = content_.money > 0;    // the first thing
    return content_.character >= 0 || thing < coins ? -1 : content_.cards[thing - coins];
}

bool OpenChestDialog::hasChest(int item) { return Tess::GPS->inventarItems[item] > 0; }

void OpenChestDialog::openOwned(int item) {
    const auto chest = Tess::IS->itemDesc[item].as<ChestParamsObj>();
    Tess::GPS->OpenChest(chest, item, 0, {*Tess::GPS, [item, isDeck = chest->money.empty()](const std::string& answer) {
                                              const auto content = Tess::GPS->TakeChest(answer);
                                              if (!content) return FieldCardsParent::tellRefusal();
                                              --Tess::GPS->inventarItems[item];
                                              Tess::SendSceneMessage("ItemsCubesUpdate");
                                              arrivals::show([=] { isDeck ? showDeck(*content) : showContent(*content); });
                                          }});
}

void OpenChestDialog::showContent(const ChestContent& content, const std::string& gift) {
    Tes2UI::FindAndOpenDialog<OpenChestDialog>("dialog_OpenChest")->SetBonus(content, gift);
}

void OpenChestDialog::showDeck(const ChestContent& content) {
    List<CardProgress> cards;
    for (int card : content.cards) cards.emplace_back(card, 0);
    Tes2UI::FindAndOpenDialog<ShowNewCardsDialog>("dialog_show_new_cards")->FillGrid(cards);
}

void OpenChestDialog::SetBonus(const ChestContent& content, const std::string& gift) {
    content_ = content;
    moment_ = Moment::closed;
    itemNum_ = 0;
    const auto look = static_cast<size_t>(std::clamp(content.rarity, 0, 2));
    title->setText(gift.empty() ? Localize::gameItemsNames[commonChest + look] : gift);
    title->setColor(content.rarity > 0 ? Tess::IS->rarityColorCards[look] : Color{1, 1, 1, 1});
    about->setText(gift.empty() ? Localize::ui_ChestInfo[look] : "");
    for (const Ref<Grid>& list : {strip, grid}) {
        for (const Ref<Object>& item : list->items()) {
            item->setActive(false);
            destroy(item);
        }
    }
    for (size_t i = 0; i < things(); ++i) copy(stripTemplate, strip->object());
    room_ = world().first<ChestRoom>();
    if (room_) {
        room_->open(true);
        room_->show(content.rarity, Tess::IS->rarityColorCards[look]);
    }
    if (Ref<MainMenu> menu = Tes2Menu::instance().as<MainMenu>())
        menu->HiddeModels(static_cast<int>(menu->roomCharacter.size()));
    setOthersShown(false);
    showMoment();
}

// Hides the rest of the menu while the chest opens.
void OpenChestDialog::setOthersShown(bool shown) {
    for (Object* other : object().parent()->children()) {
        if (Ref<Panel> panel = owner() == *other ? nullptr : other->get<Panel>()) panel->setAlpha(shown ? 1 : 0);
    }
}

void OpenChestDialog::disabled() {
    if (!Tess::GPS || things() == 0) return;    // the program is ending
    setOthersShown(true);
    if (room_) room_->open(false);
    if (Ref<MainMenu> menu = Tes2Menu::instance().as<MainMenu>()) menu->dressRoom();
}

void OpenChestDialog::showMoment() {
    const bool isClosed = moment_ == Moment::closed, isAll = moment_ == Moment::all;
    open->setActive(isClosed);
    close->setActive(isAll);
    title->above()->object().setActive(isClosed || isAll);
    strip->object().setActive(moment_ == Moment::things);
    goOn->setActive(moment_ == Moment::things && itemNum_ > 0);
    shown->object().setActive(moment_ == Moment::things && itemNum_ > 0);
    text->object().setActive(moment_ == Moment::things && itemNum_ > 0);
    rays->object().setActive(false);
    grid->object().setActive(isAll);
    Bg->setActive(isAll);
}

void OpenChestDialog::OnNextItem() {
    if (things() == 0) return;
    switch (moment_) {
    case Moment::closed:
        moment_ = Moment::things;
        showMoment();
        if (room_) room_->lift();
        break;
    case Moment::things:
        if (room_) room_->skip();
        if (itemNum_ < things())
            showNext();
        else if (things() > 1)
            showAll();
        else
            get<ModalChild>()->CloseOk();
        break;
    case Moment::all: get<ModalChild>()->CloseOk(); break;
    }
}

void OpenChestDialog::update() {
    if (moment_ != Moment::things) return;
    if (itemNum_ == 0 && !(room_ && room_->isLifting())) showNext();    // the first thing appears without a press
    constexpr float degreesASecond = 12;
    rays->transform().setLocalAngles({0, 0, gameTime() * degreesASecond});
}

bool OpenChestDialog::isNew(int card) const {
    int owned = 0;
    for (int level = 0; level <= CardProgress::topLevel; ++level) owned += Tess::GPS->CardCount(card, level);
    return owned <= std::ranges::count(content_.cards, card);
}

void OpenChestDialog::fill(ChestFind& find, size_t thing) const {
    if (content_.character >= 0)
        find.showCharacter(content_.character);
    else if (const int card = cardOf(thing); card >= 0)
        find.showCard(card, isNew(card));
    else
        find.showMoney(content_.money);
}

void OpenChestDialog::showNext() {
    const size_t thing = itemNum_++;
    const int card = cardOf(thing);
    const bool isCharacter = content_.character >= 0, isCard = card >= 0;
    fill(*shown, thing);
    shown->owned->setText("");    // the text beside the card tells the number
    showMoment();

    const int worth = isCharacter ? 3 : isCard ? rarityOf(card) : 0;
    strip->items()[thing]->get<Sprite>()->setSprite(isCharacter || isCard ? Name(frames[worth]) : Name("amber"));
    rays->object().setActive(worth > 0);
    rays->setColor(Tess::IS->rarityColorCards[worth]);
    (worth > 0 ? rareSound : findSound)->play();

    text->object().setActive(isCharacter || isCard);
    rarity->setText(isCharacter ? Localize::T("New character") : isCard ? rarityOfCard(card) : "");
    rarity->above().as<Sprite>()->setSprite(frames[worth]);
    if (isCard) {
        findName->setText(Localize::cards_name[card]);
        findAbout->setText(Localize::cards_description[card]);
        findNews->setText(isNew(card) ? Localize::T("New") : "");
        Tes2Menu::instance()->head->showNews(HeadPanel::cardNews);
    } else if (isCharacter) {
        findName->setText(Localize::characterName[content_.character]);
        findAbout->setText(Localize::characterDescription[content_.character]);
        findNews->setText("");
        Tes2Menu::instance()->head->showNews(HeadPanel::characterNews);
    }

    constexpr float way = 190, upTime = 0.2f;
    Transform& pose = shown->transform();
    const Vector3 place = pose.localPosition();
    if (!height_) height_ = place.y;
    pose.setLocalPosition({place.x, *height_ - way, 0});
    TweenPosition::begin(shown->object(), upTime, {place.x, *height_, 0});
    const Vector3 size(1.67f);
    pose.setLocalScale(size * 0.4f);
    TweenScale::begin(shown->object(), upTime, size);
}

void OpenChestDialog::showAll() {
    moment_ = Moment::all;
    showMoment();
    const size_t cards = content_.cards.size();
    title->setText(content_.money > 0 ? formatText(Localize::T("{0} coins, {1} cards"), content_.money, cards)
                                      : formatText(Localize::T("{0} cards"), cards));
    title->setColor({1, 1, 1, 1});
    about->setText("");
    for (size_t i = 0; i < things(); ++i) fill(*copy(findTemplate, grid->object()).get<ChestFind>(), i);
}

}
