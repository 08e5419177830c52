#include "game/ui/ItemDescIcon.h"

#include "engine/scene/World.h"
#include "engine/ui/Tooltip.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/server/ResourceManager.h"
#include "game/ui/Tes2Menu.h"
#include "game/ui/pictures.h"

namespace tess {

namespace {

// None: things of this kind keep the name that was there.
const TextRow* namesOf(const FastInventar& thing) {
    switch (static_cast<InventarType>(thing.Type)) {
    case InventarType::items: return &Localize::gameItemsNames;
    case InventarType::weapons: return &Localize::weaponNames;
    case InventarType::weaponSkin: return &Localize::weaponSkinNames;
    case InventarType::character: return &Localize::skinName;
    case InventarType::characterSkin: return &Localize::clothesName;
    default: return nullptr;
    }
}

Asset<Texture> textureOf(const FastInventar& thing) {
    auto in = [&](const Textures& textures, int number) {
        return number >= 0 && static_cast<size_t>(number) < textures.size() ? textures[number] : nullptr;
    };
    switch (static_cast<InventarType>(thing.Type)) {
    case InventarType::weaponSkin: return Tess::RM().inventarWeaponsSkinTex[thing.Num];
    case InventarType::character: return in(Tess::RM().inventarSkinsTex, thing.Num);
    case InventarType::characterSkin: return in(Tess::RM().inventarClothesHeadTex, thing.Num);
    case InventarType::money: return in(Tess::RM().dolarsIco, 4);
    default: return nullptr;
    }
}

}

void ItemDescIcon::describe(Describe<ItemDescIcon>& icon) {
    icon.field("countLabel", &ItemDescIcon::countLabel)
        .field("tx", &ItemDescIcon::tx)
        .field("sprite", &ItemDescIcon::sprite)
        .property("itemId", &ItemDescIcon::itemId, &ItemDescIcon::setItemId)
        .method("onAssetsLoaded", &ItemDescIcon::onAssetsLoaded)
        .method("OnTooltip", &ItemDescIcon::showHint);
}

void ItemDescIcon::setFi(const FastInventar& thing) {
    thing_ = thing;
    if (const TextRow* names = namesOf(thing)) itemname = (*names)[static_cast<size_t>(thing.Num)];
    if (thing.is(InventarType::weaponSkin) && itemname.empty()) itemname = "Skin";
    load();
}

void ItemDescIcon::setItemId(int number) {
    thing_.Num = number;
    load();
}

void ItemDescIcon::setCount(int count) { countLabel->setText(thing_.is(InventarType::items) ? std::to_string(count) : ""); }

void ItemDescIcon::load() {
    if (thing_ == FastInventar::NONE) return;
    if (!Tess::ASS2) {
        const Ref<Tes2Menu> menu = Tes2Menu::instance();
        if (loading || !menu || !menu->loadingTemplate) return;
        loading = copy(menu->loadingTemplate, object());
        loading->transform().setLocalScale(Vector3(0.6f));
        return;
    }
    if (loading) destroy(loading);
    loading = {};
    sprite->setSprite(thing_.is(InventarType::money) ? Name("coin") : pictureOf(thing_));
    tx->setTexture(textureOf(thing_));
}

void ItemDescIcon::showHint(bool on) { Tooltip::show(on ? itemname : ""); }

}
