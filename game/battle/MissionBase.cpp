#include "game/battle/MissionBase.h"

#include "engine/base/Random.h"
#include "engine/net/Realtime.h"
#include "engine/scene/World.h"
#include "game/battle/monsterPlaces.h"
#include "game/battle/waves.h"
#include "game/core/ClientRoot.h"
#include "game/core/Tess.h"
#include "game/net/NetworkObjectScript.h"
#include "game/progress/MissionBox.h"
#include "game/rules/Battle.h"
#include "game/rules/Pawn.h"
#include "game/world/WorldHolderScript.h"

#include <algorithm>
#include <set>

namespace tess {

void MissionBase::describe(Describe<MissionBase>&) {}

void MissionBase::BeginGame() { tellProgress(""); }

void MissionBase::update() {
    if (Tess::BCS->gameProcess == Battle::GameProcess::game) play();
}

int MissionBase::number(size_t place, int otherwise) const { return place < numbers_.size() ? numbers_[place] : otherwise; }

void MissionBase::finish(bool won, const std::string& why) {
    if (Tess::BCS->gameProcess != Battle::GameProcess::game) return;
    Tess::BCS->endGameTitle = why;
    Tess::BCS->EndGame(won ? EndGameType::win : EndGameType::lose, true);
}

void MissionBase::tellProgress(const std::string& progress) {
    if (goal_.empty()) goal_ = MissionBox::GetMissionDesc(MissionBox::FindMissionById(Tess::OH->tempMap->missionId));
    while (goal_.ends_with(' ')) goal_.pop_back();
    giveOrder(progress.empty() ? goal_ : goal_ + "  " + progress);
}

void MissionBase::limitTime(float seconds) { Tess::BCS->gameEndTime = static_cast<int>(std::ceil(realTime() + seconds)); }

// Monsters

std::string missionMonster(const List<MonsterDesc>& kinds, int monsterType, int wave) {
    if (monsterType >= 0) return static_cast<size_t>(monsterType) < kinds.size() ? kinds[monsterType].name() : "";
    return monsterOfHorde(kinds, wave >= 0 ? wave : randomInt(1, 5));
}

// Each monster comes from a place of the map, which has one kind of them. A new master may not know where the living ones came
// from. Then he fills their places once more.
bool MissionBase::takesMonster(const std::string& kind) const {
    const List<Ref<MonsterRespawnScript>>& places = Tess::WHS->monsterRespawnS;
    const auto row = std::ranges::find(Tess::OH->monsterKinds, kind, &MonsterDesc::name) - Tess::OH->monsterKinds.begin();
    const bool isOfMap = std::ranges::any_of(places, [row](const auto& place) { return place && place->kind == row; });
    return isOfMap && Pawn::livingMonsters().size() < 2 * places.size() && GameTypeControllerBase::takesMonster(kind);
}

void MissionBase::SpawnMonsters(int monsterType, int wave) {
    const std::string name = missionMonster(Tess::OH->monsterKinds, monsterType, wave);
    const std::optional<Vector3> place = anyMonsterPlace();
    if (!name.empty() && place) Tess::BCS->NO->SpawnMonster(name, *place);
}

int MissionBase::refillPlaces() {
    constexpr float pause = 2;    // seconds
    if (gameTime() < nextRefill_ || !realtime().player().isMaster()) return 0;
    if (Tess::BCS->placesOfLiving().empty()) return 0;    // a new avatar has no place in its first frame
    nextRefill_ = gameTime() + pause;
    std::set<int> taken;
    for (const Ref<Pawn>& monster : Pawn::livingMonsters()) taken.insert(monster->placeOfBirth());
    int asked = 0;
    for (int i = 0; i < std::ssize(Tess::WHS->monsterRespawnS); ++i) {
        const Ref<MonsterRespawnScript> place = Tess::WHS->monsterRespawnS[i];
        if (!place || taken.contains(i)) continue;
        float& lastDeath = Tess::WHS->monsterLastDieTime[i];
        if (lastDeath > gameTime()) lastDeath = 0;    // the respawn point's monster has disappeared
        if (gameTime() - lastDeath <= place->delay() || !isAwayFromPlayers(place->transform().position())) continue;
        Tess::BCS->NO->RequestToRespawnMonster(i);
        ++asked;
    }
    return asked;
}

}
