#include "game/hud/hudValues.h"

#include "engine/base/format.h"
#include "game/battle/BattleControllerScript.h"
#include "game/core/Tess.h"
#include "game/player/PlayerScript.h"

namespace tess {

void HUDBar::describe(Describe<HUDBar>& bar) {
    bar.field("label", &HUDBar::label)
        .field("bar", &HUDBar::bar)
        .field("format", &HUDBar::format)
        .field("showOneMinus", &HUDBar::showOneMinus)
        .property("value", &HUDBar::value, &HUDBar::setValue)
        .property("maxvalue", &HUDBar::maxvalue, &HUDBar::setMaxvalue);
}

void HUDBar::setValue(float value) {
    if (assign(*this, _value, value)) redraw();
}
void HUDBar::setMaxvalue(float value) {
    if (assign(*this, _maxvalue, value)) redraw();
}

void HUDBar::redraw() {
    bar->setValue(_maxvalue > 0 ? _value / _maxvalue : 0);
    std::string number = std::to_string(roundedToInt(showOneMinus ? _maxvalue - _value : _value));
    std::string text = format.empty() ? number : format;
    if (size_t place = text.find('{'); !format.empty() && place != std::string::npos)
        text.replace(place, text.find('}', place) + 1 - place, number);
    label->setText(text);
}

void HUDValue::describe(Describe<HUDValue>& value) {
    value.field("lable", &HUDValue::lable).field("sprite", &HUDValue::sprite);
}

void HUDTimer::describe(Describe<HUDTimer>& timer) {
    timer.field("label", &HUDTimer::label).property("timer", &HUDTimer::timer, &HUDTimer::setTimer);
}

void HUDTimer::setTimer(int seconds) {
    if (assign(*this, _timer, std::max(seconds, 0))) Invalidate();
}
void HUDTimer::Invalidate() { label->setText(textOf(_timer)); }

std::string HUDTimer::textOf(int seconds) {
    auto two = [](int number) { return (number < 10 ? "0" : "") + std::to_string(number); };
    seconds = std::max(seconds, 0);
    return two(seconds / 60) + ':' + two(seconds % 60);
}

void HUDAmmo::describe(Describe<HUDAmmo>& ammo) {
    ammo.field("label", &HUDAmmo::label).field("labeltotal", &HUDAmmo::labeltotal).field("sprite", &HUDAmmo::sprite);
}

void HUDStatus::describe(Describe<HUDStatus>& status) { status.field("values", &HUDStatus::values); }
void HUDTeamScore::describe(Describe<HUDTeamScore>& score) { score.field("bg", &HUDTeamScore::bg); }
void HUDTeams::describe(Describe<HUDTeams>& panel) { panel.field("teams", &HUDTeams::teams); }

void HUDTeams::BeginGame() { UpdateTeam(Tess::BCS && Tess::BCS->ps ? Tess::BCS->ps->team : -1); }

void HUDTeams::UpdateTeam(int team) {
    for (size_t i = 0; i < teams.size(); ++i) teams[i]->bg->setAlpha(static_cast<int>(i) == team ? 1 : 0);
}

void HUDTeams::update() {
    if (!Tess::BCS) return;
    for (size_t i = 0; i < std::min(teams.size(), Tess::BCS->teamScore.size()); ++i)
        teams[i]->setValue(Tess::BCS->teamScore[i]);
}

}
