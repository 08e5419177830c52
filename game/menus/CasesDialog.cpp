#include "game/menus/CasesDialog.h"

#include "engine/base/Clock.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/base/format.h"
#include "engine/scene/World.h"
#include "engine/ui/EventListener.h"
#include "game/core/AuxFunc.h"
#include "game/core/DataUtils.h"
#include "game/core/Localize.h"
#include "game/core/RandomExtensions.h"
#include "game/core/Tess.h"
#include "game/menus/FieldCardsParent.h"
#include "game/menus/MainMenu.h"
#include "game/menus/arrivals.h"
#include "game/menus/cases.h"
#include "game/platform/IPlatform.h"
#include "game/progress/CaseBox.h"
#include "game/progress/OfferBox.h"
#include "game/progress/PackBox.h"
#include "game/server/GameParamsScript.h"
#include "game/server/InventoryScript.h"
#include "game/server/NewThings.h"
#include "game/server/ServerScript.h"
#include "game/ui/pictures.h"

namespace tess {

namespace {

int owned(const FastInventar& item) { return item.Type < 0 ? 0 : Tess::GPS->inventarItems[static_cast<size_t>(item.Num)]; }
Name pictureOfPrize(const FastInventar& prize) { return CaseBox::record(prize)->name(); }

FastInventar readPrize(std::string_view code) {
    const bool isSpecial = code.starts_with('s');
    const FastInventar prize =
        isSpecial ? FastInventar(InventarType::spec, DataUtils::ParseInt(code.substr(1))) : FastInventar::Parse(code);
    if (code.empty() || !CaseBox::record(prize)) throw std::invalid_argument("there is no thing " + std::string(code));
    return prize;
}

std::string titleOf(const FastInventar& prize) {
    switch (static_cast<InventarType>(prize.Type)) {
    case InventarType::weapons: return Localize::T("ui_giveweapon");
    case InventarType::weaponSkin: return Localize::T("ui_giveskin");
    case InventarType::character:
    case InventarType::characterSkin: return Localize::T("ui_giveclothes");
    default: return Localize::T(CaseBox::Find(CaseBox::typeOf(prize)) == prize ? "ui_havecase" : "ui_haveitem");
    }
}

// Reads the prize from the server's answer, and adds it to the profile. After a refusal the player gets the case back.
std::optional<CasePrize> takePrize(const FastInventar& box, const FastInventar& key, const std::string& answer) {
    try {
        const Json found = Json::parse(answer);
        const std::string text = found["arr"].text();
        const List<std::string_view> pieces = StringExtensions::Pieces(text, ';');
        const Json* instead = found.find("box");
        const CasePrize prize{readPrize(pieces.at(0)), instead ? readPrize(instead->text()) : FastInventar::NONE};
        const std::string_view count = pieces.at(1);
        const NewThings won;
        instead ? CaseBox::take(prize.instead, "1") : CaseBox::take(prize.gift, count);
        arrivals::show([won] { won.carry(); });    // the places for battles can be seen while the wheel turns
        if (key.Type >= 0) --Tess::GPS->inventarItems[static_cast<size_t>(key.Num)];
        return prize;
    } catch (const std::exception& error) {
        logWarning("the server refuses a case: " + answer + " (" + error.what() + ")");
        ++Tess::GPS->inventarItems[static_cast<size_t>(box.Num)];
        return std::nullopt;
    }
}
}

void CasesDialog::describe(Describe<CasesDialog>& dialog) {
    dialog.field("btn", &CasesDialog::btn)
        .field("btnPay", &CasesDialog::btnPay)
        .field("container", &CasesDialog::container)
        .field("thingTemplate", &CasesDialog::thingTemplate)
        .field("whatlabel", &CasesDialog::whatlabel)
        .field("descLabel", &CasesDialog::descLabel)
        .field("count", &CasesDialog::count)
        .field("tick", &CasesDialog::tick)
        .field("initialSpeed", &CasesDialog::initialSpeed)
        .field("slowDown", &CasesDialog::slowDown)
        .method("onOpenBtn", &CasesDialog::onOpenBtn)
        .method("onPayBtn", &CasesDialog::onPayBtn)
        .method("onWheel", &CasesDialog::onWheel)
        .method("ItemsCubesUpdate", &CasesDialog::ItemsCubesUpdate);
}

void CasesDialog::ShowDialog(const FastInventar& thing) {
    if (const FastInventar box = CaseBox::Find(CaseBox::typeOf(thing)); box.Type >= 0) Open(box);
}

void CasesDialog::Open(const FastInventar& box) {
    fi = box;
    key = CaseBox::FindKey(CaseBox::typeOf(box));
    object().setActive(true);
    whatlabel->setText(nameOf(box));
    const std::string& about = Localize::gameItemsDesc[static_cast<size_t>(box.Num)];
    descLabel->setText(about.empty() ? Localize::T("ui_opencasetext") : about);
    fillWheel();
    ItemsCubesUpdate();
}

// Things are repeated on the wheel until its visible part is full.
void CasesDialog::fillWheel() {
    for (const Ref<Object>& thing : spinner) destroy(thing);
    spinner.clear();
    List<FastInventar> prizes = CaseBox::selectGameItems(CaseBox::typeOf(fi));
    RandomExtensions::Shuffle(prizes);
    constexpr size_t leastSeen = 8;
    listNums.clear();
    while (!prizes.empty() && listNums.size() < leastSeen) listNums.insert(listNums.end(), prizes.begin(), prizes.end());
    for (const FastInventar& prize : listNums) {
        Object& thing = copy(thingTemplate, *container);
        thing.find("picture")->get<Sprite>()->setSprite(pictureOfPrize(prize));
        thing.find("name")->get<Label>()->setText(CaseBox::nameOf(prize));
        spinner.push_back(thing);
    }
    constexpr float gap = 8;
    wheel_ = {.width = spinner.empty() ? 1 : spinner[0]->get<Widget>()->width() + gap,
              .things = static_cast<int>(spinner.size()),
              .initialSpeed = initialSpeed,
              .slowDown = slowDown};
    EventListener::of(*container).onDrag = [this](Vector2 pixels) {
        if (!wheel_.isTurning()) wheel_.place -= pixels.x / pixelsPerUnit();
    };
    placeThings();
}

void CasesDialog::placeThings() {
    for (size_t i = 0; i < spinner.size(); ++i)
        spinner[i]->transform().setLocalPosition({wheel_.distanceOf(static_cast<int>(i)), 0, 0});
}

FastInventar CasesDialog::wanted() const {
    if (owned(fi) < 1) return fi;
    return key.Type >= 0 && owned(key) < 1 ? key : FastInventar::NONE;
}

void CasesDialog::ItemsCubesUpdate() {
    if (fi.Type < 0) return;
    const FastInventar missing = wanted();
    const bool isFree = !isOpening_ && !Tess::SS->isAwaited(wishFor("case", fi.Num));
    btn->object().setActive(missing.Type < 0 || isOpening_);
    btn->setEnabled(isFree);
    const bool isForSale = isFree && missing.Type >= 0 && OfferBox::price(missing) > 0;
    btnPay->object().setActive(isForSale);
    count->setText(formatText(Localize::T("amountitem"), owned(fi)) +
                   (key.Type >= 0 ? "   " + nameOf(key) + ": " + std::to_string(owned(key)) : ""));
    if (!isForSale) return;
    btnPay->setGold(!Tess::GPS->inventarItemPrice1[static_cast<size_t>(missing.Num)].isGold());
    btnPay->asksFor(wishFor("item", missing.Num));
    btnPay->setFi(missing);
    btnPay->setValue(OfferBox::price(missing));
    if (missing == key && btnPay->isGold())
        btnPay->setText(formatText(Localize::T("Key: {0}"), inThousands(OfferBox::price(key))));
}

void CasesDialog::onPayBtn() {
    const FastInventar missing = wanted();
    if (missing.Type < 0) return;
    if (!btnPay->isGold()) return Tess::SN->BuyPack(PackBox::FindPackOfItem(missing));
    if (!Tes2Menu::CanPay(OfferBox::price(missing))) return;
    Tess::SS->BuyItem(missing.Num, 1, OfferBox::price(missing));
}

// The case disappears at once. It comes back if the server refuses.
void CasesDialog::onOpenBtn() {
    const std::string wish = wishFor("case", fi.Num);
    if (isOpening_ || Tess::SS->isAwaited(wish) || wanted().Type >= 0 || listNums.empty()) return;
    isOpening_ = true;
    prize_.reset();
    wheel_.spin();
    --Tess::GPS->inventarItems[static_cast<size_t>(fi.Num)];
    auto write = [box = fi] { return requests::openCase(box.Num); };
    Tess::SS->ask({wish, write}, {*Tess::GPS, [dialog = Ref(*this), box = fi, key = key](const std::string& answer) {
                                      const std::optional<CasePrize> prize = takePrize(box, key, answer);
                                      if (!prize) FieldCardsParent::tellRefusal();
                                      if (dialog && dialog->isOpening_ && dialog->fi == box)
                                          dialog->onUnbox(prize);
                                      else if (prize)
                                          arrivals::show([prize] { CaseGiftDialog::show(*prize); });
                                      Tess::SendSceneMessage("ItemsCubesUpdate");
                                  }});
    ItemsCubesUpdate();
}

void CasesDialog::onUnbox(const std::optional<CasePrize>& prize) {
    prize_ = prize;
    isOpening_ = prize.has_value();
    if (!prize) return wheel_.skip();
    const auto there = std::ranges::find(listNums, prize->gift);
    wheel_.stopAt(there == listNums.end() ? 0 : static_cast<int>(there - listNums.begin()));
}

void CasesDialog::onWheel() {
    if (prize_) wheel_.skip();
}

void CasesDialog::update() {
    const int before = wheel_.middle();
    const bool wasTurning = wheel_.isTurning();
    wheel_.turn(frameTime());
    if (wheel_.middle() != before) tick->play();
    placeThings();
    if (wasTurning && !wheel_.isTurning()) restsSince_ = gameTime();
    constexpr float pause = 0.5f;
    if (isOpening_ && !wheel_.isTurning() && gameTime() - restsSince_ >= pause) ShowGift();
}

void CasesDialog::ShowGift() {
    isOpening_ = false;
    if (owned(fi) < 1) get<ModalChild>()->CloseOk();    // otherwise the player can open the next case
    CaseGiftDialog::show(*prize_);
    for (const char* event : {"ItemsCubesUpdate", "WeaponsUpdate", "UpdateChar"}) Tess::SendSceneMessage(event);
}

// The prize is also shown when the player closes the dialog before the wheel has stopped.
void CasesDialog::disabled() {
    if (std::exchange(isOpening_, false) && prize_) arrivals::show([prize = *prize_] { CaseGiftDialog::show(prize); });
    wheel_.skip();
}

// Dialog with the prize

void CaseGiftDialog::describe(Describe<CaseGiftDialog>& dialog) {
    dialog.field("tx", &CaseGiftDialog::tx)
        .field("title", &CaseGiftDialog::title)
        .field("name", &CaseGiftDialog::name)
        .field("about", &CaseGiftDialog::about);
}

void CaseGiftDialog::show(const CasePrize& prize) {
    if (prize.instead.Type < 0) return show(prize.gift, "");
    show(prize.instead, formatText(Localize::T("Instead of {0}, which you have already"), CaseBox::nameOf(prize.gift)));
}

void CaseGiftDialog::showBought(const FastInventarCnt& bought) {
    const FastInventar& thing = bought.fi;
    const bool isMoney = thing.is(InventarType::money);
    Ref<CaseGiftDialog> dialog = Tes2UI::FindAndOpenDialog<CaseGiftDialog>("dialog_casegift");
    dialog->title->setText(Localize::T("It is yours now"));
    dialog->tx->setSprite(pictureOf(thing));
    dialog->name->setText(isMoney ? formatText(Localize::T("{0} coins"), bought.cnt) : nameOf(thing));
    dialog->about->setText(thing.is(InventarType::character) ? aboutOf(thing)
                           : bought.cnt > 1 && !isMoney      ? "x " + std::to_string(bought.cnt)
                                                             : "");
}

void CaseGiftDialog::show(const FastInventar& thing, const std::string& about) {
    Ref<CaseGiftDialog> dialog = Tes2UI::FindAndOpenDialog<CaseGiftDialog>("dialog_casegift");
    dialog->title->setText(titleOf(thing));
    dialog->tx->setSprite(pictureOfPrize(thing));
    dialog->name->setText(CaseBox::nameOf(thing));
    dialog->about->setText(about);
}

// List of all cases

void CaseItem::describe(Describe<CaseItem>&) {}
void CaseItem::OnBuyClick() { showCaseOf(fi); }

void AllcasesDialog::describe(Describe<AllcasesDialog>& dialog) {
    dialog.field("cases", &AllcasesDialog::cases).field("caseTemplate", &AllcasesDialog::caseTemplate);
}

void AllcasesDialog::enabled() {
    if (!Tess::IS || !cases->items().empty()) return;
    for (const Asset<ItemDescObj>& item : Tess::IS->itemDesc) {
        if (!item.as<CaseDescObj>()) continue;
        Ref<CaseItem> tile = copy(caseTemplate, cases->object()).get<CaseItem>();
        tile->object().setName(item->name());
        tile->fi = {InventarType::items, item->id};
    }
}

}
