// Headers of nearly every file, compiled once, which halves the time of a build. Only headers that rarely change belong
// here, since a change of one of them builds everything anew.
#include "engine/base/List.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/scene/Template.h"
#include "engine/scene/World.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <cmath>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <random>
#include <set>
#include <span>
#include <stdexcept>
#include <string>
#include <unordered_map>
#include <vector>
