#include "game/player/TessAnchor.h"

#include "engine/animation/ClipPlayer.h"
#include "engine/scene/Object.h"
#include "engine/ui/UiRoot.h"

namespace tess {

void TessAnchor::describe(Describe<TessAnchor>& anchor) {
    anchor.field("side", &TessAnchor::side)
        .field("runOnlyOnce", &TessAnchor::runOnlyOnce)
        .field("relativeOffset", &TessAnchor::relativeOffset)
        .field("pixelOffset", &TessAnchor::pixelOffset)
        .method("ScreenSizeChanged", &TessAnchor::ScreenSizeChanged);
}

void TessAnchor::created() { UiRoot::resized().add({*this, "ScreenSizeChanged"}); }
void TessAnchor::destroyed() { UiRoot::resized().remove({*this, "ScreenSizeChanged"}); }

Vector2 TessAnchor::placeOf(Side side, Vector2 screen) {
    static constexpr Vector2 sides[] = {{-1, -1}, {-1, 0}, {-1, 1}, {0, 1}, {1, 1}, {1, 0}, {1, -1}, {0, -1}, {0, 0}};
    return sides[static_cast<int>(side)] * screen * 0.5f;
}

void TessAnchor::update() {
    if (Ref<ClipPlayer> moves = get<ClipPlayer>(); moves && moves->isPlaying()) return;
    const Vector2 screen = UiRoot::current()->size();
    Vector2 place = placeOf(side, screen) + pixelOffset + relativeOffset * screen;
    Vector3 position(rounded(place.x), rounded(place.y), 0);
    if (transform().localPosition() != position) transform().setLocalPosition(position);
    if (runOnlyOnce) setEnabled(false);
}

}
