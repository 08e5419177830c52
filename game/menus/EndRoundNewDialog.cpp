#include "game/menus/EndRoundNewDialog.h"

#include "engine/base/Json.h"
#include "engine/base/format.h"
#include "engine/base/utf8.h"
#include "engine/scene/World.h"
#include "game/battle/BattleControllerScript.h"
#include "game/core/ClientRoot.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/menus/videoDialogs.h"
#include "game/platform/IPlatform.h"
#include "game/progress/MissionBox.h"
#include "game/rules/GameTypeControllerBase.h"
#include "game/rules/standing.h"
#include "game/server/GameParamsScript.h"
#include "game/server/ResourceManager.h"
#include "game/server/ServerScript.h"
#include "game/ui/BonusItem.h"
#include "game/ui/ModalChild.h"
#include "game/ui/Tes2UI.h"

#include <algorithm>

namespace tess {

namespace {

std::string placeOf(const Standing& standing) {
    if (standing.players < 2) return Localize::T("Nobody else was there");
    return formatText(Localize::T(standing.isShared ? "Shared place {0} of {1}" : "Place {0} of {1}"),
                      static_cast<int>(standing.place) + 1, static_cast<int>(standing.players));
}

}

void EndRoundNewDialog::describe(Describe<EndRoundNewDialog>& dialog) {
    dialog.field("title", &EndRoundNewDialog::TitleLable)
        .field("time", &EndRoundNewDialog::timeLabel)
        .field("band", &EndRoundNewDialog::band)
        .field("table", &EndRoundNewDialog::table)
        .field("place", &EndRoundNewDialog::place)
        .field("trophy", &EndRoundNewDialog::trophy)
        .field("shield", &EndRoundNewDialog::shield)
        .field("kills", &EndRoundNewDialog::kills)
        .field("deaths", &EndRoundNewDialog::deaths)
        .field("ratio", &EndRoundNewDialog::ratio)
        .field("gains", &EndRoundNewDialog::gains)
        .field("expSlider", &EndRoundNewDialog::expSlider)
        .field("expLabel", &EndRoundNewDialog::expLabel)
        .field("rankName", &EndRoundNewDialog::rankName)
        .field("money", &EndRoundNewDialog::moneyLabel)
        .field("rankTexture", &EndRoundNewDialog::rankTexture)
        .field("x2", &EndRoundNewDialog::x2)
        .field("bonuses", &EndRoundNewDialog::bonusesContainer)
        .field("bonusTemplate", &EndRoundNewDialog::bonusTemplate)
        .field("showFullTime", &EndRoundNewDialog::showFullTime)
        .method("Open", &EndRoundNewDialog::Open)
        .method("exitDialog", &EndRoundNewDialog::exitDialog)
        .method("_exitDialog", &EndRoundNewDialog::_exitDialog);
}

const std::string& EndRoundNewDialog::RankName(int level) {
    return Localize::RankName[std::min<size_t>(std::max(level, 0), std::max<size_t>(Localize::RankName.size(), 1) - 1)];
}

void EndRoundNewDialog::Open(Asset<EndGameStats> stats, int endGameTime, const std::string& endGameTitle) {
    stats_ = stats;
    TitleLable->setText(upperCase(endGameTitle));
    timeLabel->setText(std::to_string(endGameTime) + Localize::sec);
    moneyLabel->setText(inThousands(stats->deltaMoney));
    const bool isBooked = stats->deltaExp > 0 || stats->deltaMoney > 0;
    if (gains) gains->setActive(isBooked);
    if (table) table->object().setActive(!isBooked);
    if (x2) x2->object().setActive(hasWonMission() && stats->deltaMoney > 0 && Tess::SN && Tess::SN->showsVideos());
    startExperience_ = Tess::GPS ? Tess::GPS->playerExp : 0;
    showExperience(0);
    band->setSprite(winnersLook());
    showOwnResult();
    showOwnCounts();
    startTime_ = realTime();
    shield->setActive(true);
    if (Ref<ModalChild> dialog = get<ModalChild>()) dialog->open();
}

// The frame in the colour of the winning side, or green when this player has won.
Name EndRoundNewDialog::winnersLook() const {
    if (!Tess::BCS) return "grey";
    if (Tess::BCS->gameMode == GameMode::teams) {
        const int side = rules().leadingSide();
        return side == 0 ? "red" : side == 1 ? "blue" : "grey";
    }
    return hasWon() ? "green" : Tess::BCS->gameMode == GameMode::cooperative ? "red" : "grey";
}

// Scores and kills can still arrive while the dialog is open. Everything else was decided when the battle ended.
bool EndRoundNewDialog::hasWon() const {
    const Battle::PlayerInfo* own = ownRow();
    if (!own) return false;
    const GameTypeTraits& type = rules().traits();
    if (type.mode == GameMode::shooter) {
        const Standing standing = standingOf(own->onlineId);
        return standing.players > 1 && standing.place == 0 && !standing.isShared;
    }
    if (type.mode == GameMode::teams && !type.hasZombies) return own->Team == rules().leadingSide();
    return stats_->endGameType == EndGameType::win;
}

const Battle::PlayerInfo* EndRoundNewDialog::ownRow() {
    if (!Tess::BCS || Tess::BCS->isSpectator()) return nullptr;
    const auto& players = Tess::BCS->playersInfo;
    const auto own = std::ranges::find(players, Tess::BCS->playerId(), &Battle::PlayerInfo::onlineId);
    return own == players.end() ? nullptr : &*own;
}

void EndRoundNewDialog::showOwnResult() {
    const Battle::PlayerInfo* own = ownRow();
    if (!own) return trophy->setActive(false);
    const GameMode mode = rules().traits().mode;
    const std::string result = rules().ownResult();
    trophy->setActive(hasWon());
    place->setText(!result.empty()                                          ? result
                   : mode == GameMode::shooter                              ? placeOf(standingOf(own->onlineId))
                   : mode == GameMode::teams && rules().leadingSide() == -1 ? Localize::it_is_a_tie
                                                                            : Localize::T(hasWon() ? "Victory" : "Defeat"));
}

// The final table keeps the counts of the round's end, so the dialog shows them only once as well.
void EndRoundNewDialog::showOwnCounts() {
    const Battle::PlayerInfo* own = ownRow();
    for (const auto& count : {kills, deaths, ratio}) count->object().parent()->setActive(own != nullptr);
    if (!own) return;
    kills->setText(std::to_string(own->Frags));
    deaths->setText(std::to_string(own->Deaths));
    ratio->setText(ratioOf(own->Frags, own->Deaths));
}

void EndRoundNewDialog::enabled() {
    const Ref<BattleControllerScript> battle = Tess::BCS.as<BattleControllerScript>();
    if (!bonusesContainer || !battle) return;
    Object& list = bonusesContainer->object();
    for (Object* old : std::vector(list.children())) destroy(*old);
    for (const BonusLine& line : battle->sumBonuses) {
        Ref<BonusItem> row = copy(bonusTemplate, list).get<BonusItem>();
        row->tx->setTexture(line.picture);
        row->label->setText(line.text);
    }
    bonusesContainer->Reposition();
}

void EndRoundNewDialog::update() {
    const float elapsed = realTime() - startTime_;
    if (!stats_ || elapsed <= 0) return;
    constexpr float shielded = 0.7f;    // seconds
    shield->setActive(elapsed < shielded);
    if (Tess::BCS && !Tess::BCS->endGameTitle.empty()) {
        TitleLable->setText(upperCase(Tess::BCS->endGameTitle));
        band->setSprite(winnersLook());
        showOwnResult();
    }
    showExperience(static_cast<float>(stats_->deltaExp) * std::min(elapsed / showFullTime, 1.f));
}

void EndRoundNewDialog::showExperience(float gained) {
    if (!Tess::OH) return;
    const ExperienceCurve& curve = Tess::OH->experience;
    const int now = startExperience_ + static_cast<int>(gained);
    const int highest = static_cast<int>(Localize::RankName.size()) - 1;
    const int level = std::min(std::max(stats_->playerLevel, Tess::OH->GetLevel(now)), highest);
    expSlider->setValue(curve.GetExpToLevelUpAlpha(level, now));
    expLabel->setText(Localize::BCS_exp + ": " + std::to_string(roundedToInt(gained)) + "  (" +
                      std::to_string(curve.GetExpFromLevelUp(level, now)) + "/" +
                      std::to_string(curve.GetExpToLevelUp(level, now)) + ")");
    rankTexture->setTexture(Tess::RM().ligaTexForRating(level));
    rankName->setText(std::to_string(level + 1) + ". " + RankName(level));
}

// Leaving the battle

void EndRoundNewDialog::exitDialog() { go(Way::progress); }
void EndRoundNewDialog::_exitDialog() { go(x2 && Button::current == x2 ? Way::video : Way::menu); }

bool EndRoundNewDialog::hasWonMission() const {
    return Tess::BCS && Tess::OH->tempMap->missionId && stats_->endGameType == EndGameType::win;
}

// A mission is reported before anything else, so that its reward can't be lost.
void EndRoundNewDialog::go(Way way) {
    if (report_ == Report::underWay || !Tess::BCS) return;
    way_ = way;
    if (!hasWonMission() || report_ == Report::done) return goOn();
    report_ = Report::underWay;
    MissionBox::End(Tess::OH->tempMap->missionId, *stats_, {*this, &EndRoundNewDialog::onEndMission});
}

void EndRoundNewDialog::onEndMission(const Json& answer) {
    report_ = Report::done;
    const Json* isFirst = answer.isNull() ? nullptr : answer.find("firsttime");
    isFirstVictory_ = isFirst && isFirst->as<bool>();
    goOn();
}

void EndRoundNewDialog::goOn() { way_ == Way::video ? doubleCoins() : leave(); }

void EndRoundNewDialog::doubleCoins() {
    auto leave = [dialog = Ref(*this)](bool hasWatched) {
        if (!dialog) return;
        dialog->x2->object().setActive(false);
        dialog->leave(hasWatched);
    };
    watch(
        [leave, coins = stats_->deltaMoney] {
            Tess::SS->giveGold(coins);
            leave(true);
        },
        [leave](AdvertResult) { leave(false); });
}

// The reward of a first victory comes before the way out.
void EndRoundNewDialog::leave(bool isDoubled) {
    const Ref<Object> progress = way_ == Way::progress ? Tes2UI::FindObject("dialog_showGameStats") : nullptr;
    const Ref<Object> reward = isFirstVictory_ ? Tes2UI::FindObject("mission_end") : nullptr;
    if (!reward && !progress) return Tess::BCS->ExitGame();
    object().setActive(false);
    (reward ? reward : progress)->setActive(true);
    if (reward) reward->sendTo("Open", std::vector<Value>{Tess::OH->tempMap->missionId, isDoubled, progress});
}

}
