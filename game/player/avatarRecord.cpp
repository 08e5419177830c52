#include "game/player/avatarRecord.h"

#include <algorithm>
#include <cmath>

namespace tess {

bool isSound(Vector3 v) { return std::isfinite(v.x) && std::isfinite(v.y) && std::isfinite(v.z); }

void AvatarRecord::write(ViewStream& stream) const {
    int flags = dead | crouches << 1 | hides << 2 | escaped << 3 | alphaZombie << 4 | panics << 5;
    stream.write(static_cast<uint8_t>(flags));
    stream.write(position);
    stream.write(rotation);
    stream.write(velocity);
    stream.write(weapon);
    stream.write(weaponSkin);
    stream.write(static_cast<uint8_t>(std::clamp(roundedToInt(pitch + 90), 0, 180)));
}

AvatarRecord AvatarRecord::read(ViewStream& stream) {
    int flags = stream.read<uint8_t>();
    AvatarRecord record;
    record.dead = flags & 1;
    record.crouches = flags & 2;
    record.hides = flags & 4;
    record.escaped = flags & 8;
    record.alphaZombie = flags & 16;
    record.panics = flags & 32;
    record.position = stream.read<Vector3>();
    record.rotation = stream.read<Quaternion>();
    record.velocity = stream.read<Vector3>();
    record.weapon = stream.read<int16_t>();
    record.weaponSkin = stream.read<int16_t>();
    record.pitch = stream.read<uint8_t>() - 90.f;
    float turn = glm::dot(record.rotation, record.rotation);
    if (!isSound(record.position) || !isSound(record.velocity) || !(turn > 0.5f && turn < 2))
        throw WrongKind("an avatar's record has no place in the world");
    record.rotation = glm::normalize(record.rotation);
    return record;
}

}
