#include "game/ui/LoadingMenu.h"

#include "engine/app/App.h"
#include "engine/assets/Bundle.h"
#include "engine/base/Random.h"
#include "engine/graphics/Texture.h"
#include "engine/graphics/drawing.h"
#include "game/core/Localize.h"
#include "game/core/TesLocalize.h"
#include "game/core/Tess.h"
#include "game/server/ServerScript.h"
#include "game/ui/LineNotice.h"
#include "game/ui/Tes2UI.h"

namespace tess {

void LoadingMenu::enabled() { coverScene(true); }
void LoadingMenu::disabled() { coverScene(false); }

void LoadingMenu::describe(Describe<LoadingMenu>& menu) {
    menu.field("loadingProgress", &LoadingMenu::loadingProgress)
        .field("loadingAnim", &LoadingMenu::loadingAnim)
        .field("advice", &LoadingMenu::advice)
        .field("loadingLabel", &LoadingMenu::loadingLabel)
        .field("warning", &LoadingMenu::warning)
        .method("onRestartClick", &LoadingMenu::onRestartClick);
}

void LoadingMenu::created() { showState(Tes2UI::LoadingState()); }

void LoadingMenu::start() {
    startedAt_ = realTime();
    if (Localize::advices.empty()) {
        if (advice) advice->object().setActive(false);
    } else {
        advice->setText(anyOf(Localize::advices));
    }
}

void LoadingMenu::update() {
    bool fetches = Tess::SS && (Tess::SS->isDownloading() || Tess::SS->loadingMap());
    if (loadingProgress) {
        loadingProgress->object().setActive(fetches);
        if (fetches) loadingProgress->setValue(Tess::SS->bundles.LoadingProgress().pp);
    }
    if (loadingAnim) loadingAnim->object().setActive(!fetches);
    scroll();
    const std::string news = LineNotice::news();
    loadingLabel->setText(news.empty() ? Tes2UI::LoadingState() : news);
}

// Scrolls the pattern by its own width in a second.
void LoadingMenu::scroll() {
    if (!loadingAnim || !loadingAnim->texture()) return;
    const float repeats = loadingAnim->width() / static_cast<float>(loadingAnim->texture()->width());
    const float passed = std::fmod(realTime() - startedAt_, 1.f);
    loadingAnim->setUv({-passed, 0, repeats, 1});
}

// Switches the translation off, because a change of the language would bring the label's first text back.
void LoadingMenu::showState(const std::string& text) {
    if (!loadingLabel) return;
    if (Ref<TesLocalize> localizer = loadingLabel->get<TesLocalize>()) localizer->setEnabled(false);
    loadingLabel->setText(text);
}

void LoadingMenu::onRestartClick() {
    clearKeptBundles();
    App::current().quit();
}

}
