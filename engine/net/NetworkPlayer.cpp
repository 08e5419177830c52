#include "engine/net/NetworkPlayer.h"

#include "engine/base/Log.h"
#include "engine/net/Realtime.h"

namespace tess {

bool NetworkPlayer::isLocal() const { return realtime_ && &realtime_->player() == this; }

bool NetworkPlayer::isMaster() const { return realtime_ && realtime_->room() && realtime_->room()->master() == *this; }

void NetworkPlayer::set(const Table& changes) {
    if (isLocal() && realtime_->room())
        realtime_->room()->write(this, changes);
    else if (isLocal() || !realtime_)
        properties.merge(Table(changes));
    else
        logError("only " + nickname + " himself can set his properties");
}

}
