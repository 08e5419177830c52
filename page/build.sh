#!/bin/sh
# Builds the game for pages: build.sh BUILD SITE TOOLCHAIN, the last one made by toolchain/toolchain.sh.
set -e
here=$(cd "$(dirname "$0")" && pwd)
. "$3/env"
# Paths count from the project's folder, so several checkouts share what they compiled.
export CCACHE_BASEDIR="${here%/page}" CCACHE_NOHASHDIR=1 CCACHE_PCH_EXTSUM=1
# Another compiler begins anew.
grep -qs "^LIBRARIES:.*=$3/libs\$" "$1/CMakeCache.txt" || rm -rf "$1"
[ -f "$1/build.ninja" ] ||
    emcmake cmake -G Ninja -S "$here" -B "$1" -DCMAKE_BUILD_TYPE=Release -DLIBRARIES="$3/libs" -DSITE="$2"
ninja -C "$1" ${JOBS:+-j "$JOBS"}
