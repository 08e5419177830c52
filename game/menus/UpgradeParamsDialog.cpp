#include "game/menus/UpgradeParamsDialog.h"

#include "engine/base/format.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/server/GameParamsScript.h"
#include "game/server/InventoryScript.h"
#include "game/server/ServerScript.h"
#include "game/ui/Tes2Menu.h"

namespace tess {

namespace {

std::string nameOf(size_t parameter) {
    const std::string* names[] = {&Localize::params_health, &Localize::params_armor, &Localize::param_speed,
                                  &Localize::param_defend};
    return *names[parameter];
}

}

void PlayerProgress::describe(Describe<PlayerProgress>& row) {
    row.field("slider", &PlayerProgress::slider)
        .field("value", &PlayerProgress::value)
        .field("title", &PlayerProgress::title)
        .method("OnClick", &PlayerProgress::OnClick);
}

void PlayerProgress::OnClick() { object().getInParents<UpgradeParamsDialog>()->OnUpgradePlayerParam(*this); }

void UpgradeParamsDialog::describe(Describe<UpgradeParamsDialog>& dialog) {
    dialog.field("playerProgress", &UpgradeParamsDialog::playerProgress)
        .method("UpgradeParamRecountBonuces", &UpgradeParamsDialog::UpgradeParamRecountBonuces);
}

void UpgradeParamsDialog::UpgradeParamRecountBonuces() {
    if (!Tess::GPS) return;
    constexpr float most[] = {300, 300, 10, 10};
    const List<float>& bonuses = Tess::GPS->skinBonus[Tess::GPS->shownCharacter()];
    for (size_t i = 0; i < playerProgress.size(); ++i) {
        const PlayerProgress& row = *playerProgress[i];
        const float value = Tess::GPS->ParameterValue(i), bonus = bonuses[i];
        row.title->setText(nameOf(i));
        row.value->setText(std::to_string(static_cast<int>(value)) +
                           (bonus > 0 ? " (+" + std::to_string(static_cast<int>(bonus)) + ")" : ""));
        row.slider->setFill(clamp01((value + bonus) / most[i]));
    }
}

void UpgradeParamsDialog::OnUpgradePlayerParam(const Ref<PlayerProgress>& row) {
    const auto found = std::ranges::find(playerProgress, row);
    if (found == playerProgress.end()) return;
    Tes2UI::FindDialog<UpgradePlayerDialog>("dialog_upgrade")->Show(static_cast<int>(found - playerProgress.begin()));
}

void UpgradePlayerDialog::describe(Describe<UpgradePlayerDialog>& dialog) {
    dialog.field("title", &UpgradePlayerDialog::title)
        .field("btnText", &UpgradePlayerDialog::btnText)
        .field("minLevelLabel", &UpgradePlayerDialog::minLevelLabel)
        .field("maximumLabel", &UpgradePlayerDialog::maximumLabel)
        .field("price", &UpgradePlayerDialog::price)
        .field("btn", &UpgradePlayerDialog::btn)
        .method("OnUpgradeClick", &UpgradePlayerDialog::OnUpgradeClick);
}

void UpgradePlayerDialog::Show(int parameter) {
    numParam_ = parameter;
    const auto number = static_cast<size_t>(parameter);
    const int level = step_ = Tess::GPS->ParameterLevel(number);
    const bool isTop = level >= GameParamsScript::parameterSteps;
    const List<float>& step = Tess::GPS->charParamsPrice[number][static_cast<size_t>(level)];
    const int needed = static_cast<int>(step[0]);
    goodLevel_ = Tess::GPS->playerLevel >= needed;
    const bool inCoins = step[1] == 0;
    cost_ = static_cast<int>(inCoins ? step[2] : step[1]) * (goodLevel_ ? 1 : 2);
    title->setText(nameOf(number) + (isTop ? "" : " - " + Localize::needParamsToBuyLevel + " " + std::to_string(level + 1)));
    const auto& steps = Tess::GPS->charParamsPrice[number];
    const std::string gain = isTop ? "" : " +" + shortest(steps[static_cast<size_t>(level) + 1][4] - step[4]);
    btnText->setText(isTop ? "" : (goodLevel_ ? Localize::Upgrade : Localize::Unlock) + gain);
    minLevelLabel->setText(formatText(Localize::need_level, needed));
    minLevelLabel->object().setActive(!isTop && !goodLevel_);
    maximumLabel->object().setActive(isTop);
    price->setGold(inCoins);
    price->setValue(cost_);
    btn->object().setActive(!isTop);
    price->asksFor(wishFor("parameter", parameter));
    object().setActive(true);
}

void UpgradePlayerDialog::OnUpgradeClick() {
    if (!Tes2Menu::CanPay(cost_)) return;
    const ServerReply done{*this, [this](const std::string&) { get<ModalChild>()->CloseOk(); }};
    if (goodLevel_)
        Tess::SS->UpgradeParam(numParam_, step_, cost_, done);
    else
        Tess::SS->UpgradeParamUnlock(numParam_, step_, cost_, done);
}

}
