#include "game/ui/Tes2UI.h"

#include "engine/assets/Bundle.h"
#include "game/core/Localize.h"
#include "game/core/ObjectsHolderScript.h"
#include "game/core/Tess.h"

namespace tess {

void Tes2UI::describe(Describe<Tes2UI>& root) { root.field("loading", &Tes2UI::loading); }

void Tes2UI::created() {
    instance = *this;
    if (!loading) {
        if (auto overlay = findAsset<Template>("Loading")) loading = copy(overlay, object()).get<LoadingMenu>();
    }
}

void Tes2UI::destroyed() { Tess::release(instance, *this); }

void Tes2UI::sceneLoaded() {
    if (loading) loading->object().setActive(Tess::OH && Tess::OH->isLoading());
}

std::string Tes2UI::LoadingState() { return loadingState_.empty() ? Localize::ui_loading : loadingState_; }

void Tes2UI::BeginLoading(const std::string& state) {
    if (!instance || !instance->loading) return;
    if (state != "!") loadingState_ = state;
    instance->loading->object().setActive(true);
    instance->loading->showState(LoadingState());
}

void Tes2UI::EndLoading() {
    if (instance && instance->loading) instance->loading->object().setActive(false);
}

}
