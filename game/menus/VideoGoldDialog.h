#pragma once

#include "engine/scene/Component.h"

namespace tess {

// Pays a few coins for a video.
class VideoGoldDialog : public Component {
    COMPONENT(VideoGoldDialog, Component)

public:
    static constexpr int gold = 5;
    void onBank();
};

}
