#include "game/people/Top10Tab.h"

#include "engine/base/Json.h"
#include "engine/graphics/TextLayout.h"
#include "engine/scene/World.h"
#include "engine/ui/Look.h"
#include "engine/ui/ScrollView.h"
#include "game/core/Tess.h"
#include "game/core/TryConvert.h"
#include "game/platform/IPlatform.h"
#include "game/server/ServerScript.h"

#include <algorithm>
#include <cmath>

namespace tess {

void Top10Item::describe(Describe<Top10Item>& item) {
    item.field("title", &Top10Item::title)
        .field("nnplayers", &Top10Item::nnplayers)
        .field("mode", &Top10Item::mode)
        .method("onItemClick", &Top10Item::onItemClick)
        .method("OnTooltip", &Top10Item::OnTooltip);
}

void Top10Item::onItemClick() { Tess::SN->gotoUserByUID(uid); }

void Top10Tab::describe(Describe<Top10Tab>& tab) {
    tab.field("container", &Top10Tab::container)
        .field("itemTemplate", &Top10Tab::itemTemplate)
        .field("mode", &Top10Tab::mode);
}

void Top10Tab::enabled() { Tess::SS->Request(requests::tellBest(mode), {*this, &Top10Tab::onTopDone}); }

void Top10Tab::onTopDone(const std::string& answer) {
    List<Top10Record> best;
    const Json list = Json::parse(answer);
    for (const Json& player : list["data"]) {
        if (player["name"].isNull()) continue;
        best.push_back(
            {.uid = player["uid"].text(), .name = player["name"].text(), .exp = TryConvert::ToInt(player["exp"].text())});
    }
    items = std::move(best);
    Invalidate();
}

void Top10Tab::Invalidate() {
    for (const Ref<Object>& row : container->items()) destroy(row);
    std::ranges::sort(items, sortXp);
    for (size_t place = 0; place < std::min(mostRows, items.size()); ++place) {
        const Ref<Top10Item> row = copy(itemTemplate, container->object()).get<Top10Item>();
        const Top10Record& player = items[place];
        row->title->setText(std::to_string(place + 1) + ". " + strip(player.name));
        if (player.uid == Tess::SN->playerUID) row->title->setColor(Look::current().colorOf("amber"));
        row->nnplayers->setText(megaExpString(player.exp));
        row->mode->setSprite(place < std::size(modes) ? modes[place] : "");
        row->uid = player.uid;
        row->exp = player.exp;
    }
    container->get<ScrollView>()->reset();
}

std::string Top10Tab::megaExpString(int exp) {
    if (exp < 1000) return std::to_string(exp);
    constexpr const char* suffixes[] = {" K", " M", " G"};
    size_t step = 0;
    float value = std::nearbyint(static_cast<float>(exp) / 1000);
    for (; value >= 1000; ++step) value = std::nearbyint(value / 1000);
    return std::to_string(static_cast<int>(value)) + suffixes[std::min(step, std::size(suffixes) - 1)];
}

void CareerMenu::describe(Describe<CareerMenu>& menu) {
    menu.field("toggle", &CareerMenu::toggle)
        .field("tab", &CareerMenu::tab)
        .field("current", &CareerMenu::current)
        .method("onToggle", &CareerMenu::onToggle);
}

void CareerMenu::onToggle() {
    const auto chosen = std::ranges::find(toggle, Toggle::current);
    if (chosen == toggle.end() || !(*chosen)->value()) return;
    if (current) current->setActive(false);
    const size_t page = static_cast<size_t>(chosen - toggle.begin());
    current = page < tab.size() ? tab[page] : nullptr;
    if (current) current->setActive(true);
}

}
