#include "game/hud/TeamStartMenu.h"

#include "engine/base/Log.h"
#include "engine/net/Realtime.h"
#include "game/battle/TeamControllerBase.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/player/PlayerScript.h"
#include "game/player/Wounds.h"

namespace tess {

void TeamStartMenu::describe(Describe<TeamStartMenu>& menu) {
    menu.field("teams", &TeamStartMenu::teams)
        .field("row", &TeamStartMenu::rowTemplate)
        .field("back", &TeamStartMenu::back)
        .field("leave", &TeamStartMenu::leave)
        .method("OnJoinTeam", &TeamStartMenu::OnJoinTeam);
}

void TeamStartMenu::enabled() {
    Tes2MenuBase::enabled();
    for (size_t i = 0; i < teams.size(); ++i) {
        if (!Localize::teamName[i].empty()) teams[i]->title->setText(Localize::teamName[i]);
    }
}

bool TeamStartMenu::mayJoin(const Sides& sides) {
    if (sides.isOwn) return true;
    bool isEven = sides.here - sides.there < 2 && (sides.players < 2 || sides.here <= sides.players / 2) &&
                  sides.here < sides.maximum / 2;
    return isEven && (!sides.isOthers || sides.here < sides.there);
}

std::optional<int> TeamStartMenu::emptySide(int red, int blue) {
    if ((red == 0) == (blue == 0)) return {};
    return red == 0 ? 0 : 1;
}

void TeamStartMenu::update() {
    Ref<NetworkRoom> room = realtime().room();
    if (!Tess::BCS || !room) return;
    int counts[2] = {};
    for (int team = 0; team < 2; ++team) {
        counts[team] =
            rows_[team].show(*teams[team]->container, rowTemplate, [&](const auto& player) { return player.Team == team; });
    }
    const int own = Tess::BCS->ps ? Tess::BCS->ps->team : -1;
    if (back) back->setActive(own >= 0);
    if (leave) leave->setActive(own < 0);
    needed_ = own < 0 ? emptySide(counts[0], counts[1]) : std::nullopt;
    for (int team = 0; team < 2; ++team) {
        teams[team]->showPlaces(counts[team], room->maximum() / 2);
        const bool leadsAcross = needed_ && *needed_ != team;
        const char* text = own == team ? "STAY" : !leadsAcross ? "JOIN" : *needed_ == 0 ? "JOIN RED" : "JOIN BLUE";
        teams[team]->join->object().getBelow<Label>()->setText(Localize::T(text, text));
        teams[team]->join->object().setActive(
            needed_ || mayJoin({counts[team], counts[1 - team], static_cast<int>(realtime().players().size()),
                                room->maximum(), own == team, own == 1 - team}));
    }
}

void TeamStartMenu::OnJoinTeam() {
    int team = 0;
    while (team < 2 && teams[team]->join != Button::current) ++team;
    if (team == 2 || !Tess::BCS) return;
    if (Ref<PlayerScript> avatar = Tess::BCS->ps) {
        if (avatar->team != team) {
            avatar->wounds->Die(0, 0, false, -1, 100);
            avatar->SetTeam(team, false);
            logInfo("OnJoinTeam");
            avatar->SynhronizePlayer();
        }
    } else if (auto mode = Tess::BCS->gameTypeController.as<TeamControllerBase>()) {
        mode->EnterGame(needed_.value_or(team));
    }
    object().setActive(false);
}

}
