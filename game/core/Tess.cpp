#include "game/core/Tess.h"
