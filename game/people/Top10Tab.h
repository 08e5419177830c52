#pragma once

#include "engine/ui/Grid.h"
#include "engine/ui/Label.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/Tooltip.h"

namespace tess {

// The list of the best players. `mode` selects the order: by experience or by kills.
class Top10Tab : public Component {
    COMPONENT(Top10Tab, Component)

public:
    struct Top10Record {
        std::string uid, name;
        int exp = 0, kills = 0;
    };
    static constexpr size_t mostRows = 300;
    static constexpr const char* modes[] = {"miss_8", "miss_9", "miss_10"};    // medals of the first three places

    Ref<Grid> container;
    Asset<Template> itemTemplate;    // has a Top10Item
    std::string mode = "xp";
    List<Top10Record> items;

    void onTopDone(const std::string& answer);
    void Invalidate();
    static bool sortXp(const Top10Record& left, const Top10Record& right) { return right.exp < left.exp; }
    static std::string megaExpString(int exp);    // shortens 12345 to "12 K"

protected:
    void enabled() override;
};

class Top10Item : public Component {
    COMPONENT(Top10Item, Component)

public:
    Ref<Label> title, nnplayers;
    Ref<Sprite> mode;
    std::string uid;
    int exp = 0;
    void onItemClick();
    void OnTooltip(bool show) { Tooltip::show(show ? std::to_string(exp) : ""); }
};

// A page with several tabs, each with a toggle.
class CareerMenu : public Component {
    COMPONENT(CareerMenu, Component)

public:
    List<Ref<Toggle>> toggle;    // toggle[i] shows tab[i]
    List<Ref<Object>> tab;
    Ref<Object> current;
    void onToggle();
};

}
