#include "engine/base/Log.h"
#include <cstdio>
namespace tess {
void logError(std::string_view t) { fprintf(stderr, "error: %.*s\n", int(t.size()), t.data()); }
void logWarning(std::string_view t) { fprintf(stderr, "warning: %.*s\n", int(t.size()), t.data()); }
void logInfo(std::string_view t) { fprintf(stderr, "%.*s\n", int(t.size()), t.data()); }
void logException(std::string_view w, const std::exception& e) { fprintf(stderr, "exception: %.*s: %s\n", int(w.size()), w.data(), e.what()); }
}
