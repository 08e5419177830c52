#include "game/core/TessApp.h"

#include "engine/app/device.h"
#include "engine/base/analytics.h"

namespace tess {

bool TessApp::isWebPlayer() { return playerKind() == PlayerKind::browser; }

PlatformType TessApp::detectPlatform() {
    switch (playerKind()) {
    case PlayerKind::android:
    case PlayerKind::iphone: return PlatformType::Mobile;
    case PlayerKind::windows: return PlatformType::PC;
    default: return PlatformType::Web;
    }
}

void TessAnalytics::SendStat(std::string_view event, const Table& details) { sendAnalytics(event, details); }
void TessAnalytics::SendStat(std::string_view event, int value) { sendAnalytics(event, {{"t", value}}); }
void TessAnalytics::SendStatCount(std::string_view event, int count) { sendAnalytics(event, {{"cnt", count}}); }

}
