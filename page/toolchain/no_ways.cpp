// Where the navigation library couldn't be had: whoever loads or makes ways hears that there are none.
#include <recastnavigation/DetourNavMesh.h>
#include <recastnavigation/Recast.h>
#include <stdexcept>

dtNavMesh* dtAllocNavMesh() { throw std::runtime_error("this page was built without ways"); }
void rcMarkWalkableTriangles(rcContext*, float, const float*, int, const int*, int, unsigned char*) { dtAllocNavMesh(); }
