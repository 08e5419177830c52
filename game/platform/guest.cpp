#include "game/platform/guest.h"

#include "engine/app/device.h"
#include "engine/base/Random.h"
#include "engine/base/Settings.h"
#include "engine/base/WallClock.h"
#include "engine/base/digest.h"
#include "engine/base/format.h"

namespace tess {

// Other players can see the id, so the guest proves his identity with a random secret. If its line of the settings is damaged, only
// a new account lets him play.
std::pair<std::string, std::string> guestIdentity() {
    constexpr size_t secretBytes = 16;
    if (settings().getText("mob.uid").empty() || settings().getText("mob.secret").size() != 2 * secretBytes) {
        settings().set("mob.uid", "mob@" + md5(deviceModel() + DateTime::localNow().text("MMddyyyyHHmm") +
                                               formatNumber(randomInt(1, 4096), "X4") + toHex(randomBytes(8))));
        settings().set("mob.secret", toHex(randomBytes(secretBytes)));
        settings().save();
    }
    return {settings().getText("mob.uid"), settings().getText("mob.secret")};
}

}
