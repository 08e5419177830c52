#pragma once

#include "engine/base/List.h"
#include "engine/graphics/Mesh.h"
#include "engine/graphics/Renderer.h"

#include <map>

namespace tess {

class AttachedDangerZone;
class Template;

// Places for clothes. InventoryScript knows the bone of each.
enum class ClothesPlace {
    head,
    rhand,
    lhand,
    rshoulder,
    lshouder,
    rfoot,
    lfoot,
    spine,
    body,
    rknees,
    lknees,
    face,
    eyes,
    chest,
    lforearm,
    rforearm,
    lthigh,
    rthigh
};
EnumNames enumNames(ClothesPlace);

// The meshes of a piece of clothing and their places, on its template.
class DressItemsScript : public Component {
    COMPONENT(DressItemsScript, Component)

public:
    struct Piece {
        Asset<Mesh> mesh;
        ClothesPlace at = ClothesPlace::head;
        bool people = true, zombies = true;    // sides that wear the piece
        static void describe(Describe<Piece>& piece);
    };
    List<Piece> piece;
};

// Gives a figure its skin and its clothes.
class DressScript : public Component {
    COMPONENT(DressScript, Component)

public:
    Ref<Renderer> body;    // none: the renderer on the same object

    // "3;1;5;-1;7": skin, `wearer` and clothes; −1: no piece in that place.
    void DressSkin(const std::string& look);
    void ApplyDress(int character, int look, int team);           // one of a character's looks; −1: no look
    void Wear(int skin, int team, const std::string& clothes);    // for figures in menus; clothes by place: "3;-1;…"
    void SetView(bool isThirdPerson);                             // in first person the clothes are hidden
    void SetHead(bool show);                                      // hides everything that hangs on the head

    // Puts a cloud of poison around the figure, unless there is one. `killer` is the network id of the avatar to blame.
    Ref<AttachedDangerZone> zone;
    bool SetGas(const Asset<Template>& gas, float delay, bool slowMo, int killer);
    void DestroyZone();

private:
    Ref<Object> hang(const Asset<Mesh>& mesh, ClothesPlace place) const;
    std::map<ClothesPlace, Ref<Object>> worn_;
};

}
