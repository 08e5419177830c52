#include "game/platform/guest.h"

#include "engine/app/device.h"
#include "engine/base/Random.h"
#include "engine/base/Settings.h"
#include "engine/base/WallClock.h"
#include "engine/base/digest.h"
#include "engine/base/format.h"

namespace tess {

// Other players can see the id, so the guest proves his identity with a random secret.
std::pair<std::string, std::string> guestIdentity() {
    if (settings().getText("mob.uid").empty()) {
        settings().set("mob.uid", "mob@" + md5(deviceModel() + DateTime::localNow().text("MMddyyyyHHmm") +
                                               formatNumber(randomInt(1, 4096), "X4") + toHex(randomBytes(8))));
        settings().set("mob.secret", toHex(randomBytes(16)));
        settings().save();
    }
    return {settings().getText("mob.uid"), settings().getText("mob.secret")};
}

}
