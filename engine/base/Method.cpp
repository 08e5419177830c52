#include "engine/base/Method.h"

namespace tess {

bool Method::takes(std::span<const Value> arguments) const {
    if (arguments.size() != kinds_.size()) return false;
    for (size_t i = 0; i < kinds_.size(); ++i) {
        if (kinds_[i] != anyKind && kinds_[i] != static_cast<uint8_t>(arguments[i].kind())) return false;
    }
    return true;
}

void Method::throwTooMany(size_t given, size_t taken) {
    throw WrongKind(std::to_string(given) + " arguments where " + std::to_string(taken) + " are expected");
}

}
