#include "services/relay/Relay.h"

namespace tess {

class Relay::Rooms {};

Relay::Relay(Authenticate, Clock) {}
Relay::~Relay() = default;

void Relay::opened(Link&) {}
void Relay::received(Link& link, std::span<const uint8_t>) {
    link.close();
}
void Relay::closed(Link&) {}
void Relay::tick() {}

} // namespace tess
