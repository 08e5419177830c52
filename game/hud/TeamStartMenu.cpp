#include "game/hud/TeamStartMenu.h"

#include "engine/base/Log.h"
#include "engine/net/Realtime.h"
#include "game/battle/TeamControllerBase.h"
#include "game/battle/sides.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/player/PlayerEyes.h"
#include "game/player/PlayerScript.h"
#include "game/player/Wounds.h"

#include <utility>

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
    hadAvatar_ = Tess::BCS && Tess::BCS->ps;
    for (size_t i = 0; i < teams.size(); ++i) {
        if (!Localize::teamName[i].empty()) teams[i]->title->setText(Localize::teamName[i]);
    }
}

void TeamStartMenu::update() {
    Ref<NetworkRoom> room = realtime().room();
    if (!Tess::BCS || !room) return;
    if (std::exchange(hadAvatar_, bool(Tess::BCS->ps)) != bool(Tess::BCS->ps)) return object().setActive(false);
    int counts[2] = {};
    for (int team = 0; team < 2; ++team) {
        counts[team] =
            rows_[team].show(*teams[team]->container, rowTemplate, [&](const auto& player) { return player.Team == team; });
    }
    const int own = Tess::BCS->ps ? Tess::BCS->ps->team : -1;
    if (back) back->setActive(own >= 0);
    if (leave) leave->setActive(own < 0);
    needed_ = own < 0 ? sides::emptySide(counts[0], counts[1]) : std::nullopt;
    for (int team = 0; team < 2; ++team) {
        teams[team]->showPlaces(counts[team], room->maximum() / 2);
        const bool leadsAcross = needed_ && *needed_ != team;
        const char* text = own == team ? "STAY" : !leadsAcross ? "JOIN" : *needed_ == 0 ? "JOIN RED" : "JOIN BLUE";
        teams[team]->join->object().getBelow<Label>()->setText(Localize::T(text, text));
        if (const Ref<Sprite> ground = teams[team]->join->get<Sprite>())    // has the colour of the side that it leads to
            ground->setSprite(needed_.value_or(team) == 0 ? "red" : "blue");
        teams[team]->join->object().setActive(
            needed_ || sides::mayJoin({counts[team], counts[1 - team], static_cast<int>(realtime().players().size()),
                                       room->maximum(), own == team, own == 1 - team}));
    }
}

void TeamStartMenu::OnJoinTeam() {
    int team = 0;
    while (team < 2 && teams[team]->join != Button::current) ++team;
    if (team == 2 || !Tess::BCS) return;
    if (Ref<PlayerScript> avatar = Tess::BCS->ps) {
        const bool appearsNow = !avatar->eyes;    // because of an earlier press in this frame
        if (!appearsNow && avatar->team != team) {
            avatar->wounds->Die(0, 0, false, -1, 100);
            avatar->SetTeam(team, false);
            logInfo("OnJoinTeam");
            avatar->SynhronizePlayer();
        }
        object().setActive(false);
    } else if (auto mode = Tess::BCS->gameTypeController.as<TeamControllerBase>()) {
        mode->askForSide(needed_.value_or(team));
    }
}

}
