#include "game/player/DressScript.h"

#include "engine/graphics/Material.h"
#include "engine/graphics/MeshRenderer.h"
#include "engine/scene/Template.h"
#include "engine/scene/World.h"
#include "engine/scene/layers.h"
#include "game/core/AuxFunc.h"
#include "game/core/DataUtils.h"
#include "game/core/Tess.h"
#include "game/core/TryConvert.h"
#include "game/server/GameParamsScript.h"
#include "game/server/InventoryScript.h"
#include "game/server/ResourceManager.h"
#include "game/weapons/AttachedDangerZone.h"

namespace tess {

namespace {

constexpr size_t mostClothes = 7;

// An empty name: no clothes can hang there.
std::string boneOf(ClothesPlace place) {
    const size_t index = static_cast<size_t>(place);
    return Tess::IS && index < Tess::IS->clothesTransforms.size() ? Tess::IS->clothesTransforms[index] : "";
}

}

EnumNames enumNames(ClothesPlace) {
    return {{"head", 0},  {"rhand", 1},  {"lhand", 2},     {"rshoulder", 3}, {"lshouder", 4}, {"rfoot", 5},
            {"lfoot", 6}, {"spine", 7},  {"body", 8},      {"rknees", 9},    {"lknees", 10},  {"face", 11},
            {"eyes", 12}, {"chest", 13}, {"lforearm", 14}, {"rforearm", 15}, {"lthigh", 16},  {"rthigh", 17}};
}

void DressItemsScript::Piece::describe(Describe<Piece>& piece) {
    piece.field("mesh", &Piece::mesh)
        .field("at", &Piece::at)
        .field("people", &Piece::people)
        .field("zombies", &Piece::zombies);
}

void DressItemsScript::describe(Describe<DressItemsScript>& clothes) { clothes.field("piece", &DressItemsScript::piece); }

void DressScript::describe(Describe<DressScript>& dress) {
    dress.field("body", &DressScript::body).method("DressSkin", &DressScript::DressSkin);
}

void DressScript::DressSkin(const std::string& look) {
    for (const auto& [place, part] : std::exchange(worn_, {})) destroy(part);
    const List<std::string_view> fields = StringExtensions::Pieces(look, ';');
    if (fields.size() < 2 || !Tess::IS) return;
    const int skin = DataUtils::ParseInt(fields[0]), wearer = DataUtils::ParseInt(fields[1]);
    for (size_t i = 2; i < std::min(fields.size(), mostClothes + 2); ++i) {
        const int number = TryConvert::ToInt(fields[i]);
        Asset<Template> clothes = number >= 0 ? Tess::RM().playerDress[number] : nullptr;
        Ref<DressItemsScript> parts = clothes ? clothes->root().get<DressItemsScript>() : nullptr;
        if (!parts || wearer < 0) continue;
        for (const auto& piece : parts->piece) {
            if (!(wearer == wearer::zombies ? piece.zombies : piece.people)) continue;
            destroy(std::exchange(worn_[piece.at], hang(piece.mesh, piece.at)));
        }
    }
    if (!body) body = get<Renderer>();
    Asset<Material> paint = Tess::RM().playerSkin(skin, wearer);
    if (body && paint) body->setMaterial(paint);
}

Ref<Object> DressScript::hang(const Asset<Mesh>& mesh, ClothesPlace place) const {
    std::string bone = boneOf(place);
    Ref<Object> holder = bone.empty() ? nullptr : object().findBelow(bone);
    if (!mesh || !holder) return {};
    Object& part = holder->addChild("Clothes");
    part.add<MeshRenderer>().mesh = mesh;
    return part;
}

// The chosen look of a character wears the clothes that the player has put on the character.
void DressScript::ApplyDress(int character, int look, int team) {
    if (character < 0) return DressSkin("0;" + std::to_string(team));
    const bool isOwn = Tess::GPS && Tess::GPS->playerCharacters[character] > 0 && Tess::GPS->appearance[character] == look;
    if (isOwn) return Wear(Tess::GPS->numSkinsCharacters[character], team, Tess::GPS->GetClothCharacter(character));
    const AppearanceDescObj& chosen = *Tess::IS->characters[character]->appearanceObj[look];
    Wear(chosen.skin->id, team, std::to_string(chosen.dress ? chosen.dress->id : -1));
}

void DressScript::Wear(int skin, int team, const std::string& clothes) {
    if (team == wearer::people && Tess::GPS) team = Tess::IS->wearerOf(skin, Tess::GPS->playerId);
    DressSkin(std::to_string(skin) + ';' + std::to_string(team) + ';' + clothes);
    object().setLayerOfAll(layerByName("MenuRoom"));
}

void DressScript::SetView(bool isThirdPerson) {
    for (const auto& [place, part] : worn_) {
        if (part) showAll(*part, isThirdPerson);
    }
}

void DressScript::SetHead(bool) {
    for (ClothesPlace place : {ClothesPlace::head, ClothesPlace::face, ClothesPlace::eyes}) {
        if (worn_[place]) showAll(*worn_[place], false);
    }
}

// The cloud hangs on the avatar's root, because the bones are inactive in first person and after death.
bool DressScript::SetGas(const Asset<Template>& gas, float delay, bool slowMo, int killer) {
    constexpr float chest = 1.1f;
    if (zone || !gas) return false;
    Object& cloud = copy(gas, object());
    cloud.transform().setLocalPosition(up * chest);
    zone = cloud.getBelow<AttachedDangerZone>();
    if (!zone) return false;
    zone->delay = delay;
    zone->slowMo = slowMo;
    zone->killer_ID = killer;
    return true;
}

void DressScript::DestroyZone() {
    if (zone) destroy(zone->object().parent());
    zone = {};
}

}
