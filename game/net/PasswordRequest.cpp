#include "game/net/PasswordRequest.h"

namespace tess {

void PasswordRequest::describe(Describe<PasswordRequest>&) {}

}
