#!/bin/sh
# Compiles the game's libraries for pages into FOLDER/libs, "libraries.sh FOLDER", after toolchain.sh.
set -e
here=$(cd "$(dirname "$0")" && pwd)
cd "$1"
. ./env
. "$here/sources.sh"
mkdir -p libs/include libs/lib libs/build
flags="-O2 -fwasm-exceptions -sSUPPORT_LONGJMP=wasm -w"

with_cmake() {    # package, options
    name=$1 && shift
    emcmake cmake -G Ninja -S "sources/$name" -B "libs/build/$name" -DCMAKE_BUILD_TYPE=Release -DCMAKE_INSTALL_PREFIX="$top/libs" \
        -DCMAKE_C_FLAGS="$flags" -DCMAKE_CXX_FLAGS="$flags" "$@" >/dev/null
    cmake --build "libs/build/$name" --target install >"libs/build/$name.log" || { tail -20 "libs/build/$name.log"; exit 1; }
}

for part in glm nlohmann stb fast_float; do
    [ -e libs/include/$part ] || cp -rL /usr/include/$part libs/include/
done

# It asks the compiler hundreds of questions, one after the other, so it begins first.
source_of libsdl2
with_cmake libsdl2 -DSDL_SHARED=OFF -DSDL_STATIC=ON -DSDL_TEST=OFF -DSDL_THREADS=OFF &
sdl=$!

source_of zlib
mkdir -p libs/build/zlib && cd libs/build/zlib
for file in adler32 compress crc32 deflate inffast inflate inftrees trees uncompr zutil; do
    emcc $flags -c "$top/sources/zlib/$file.c" -o $file.o
done
emar rcs "$top/libs/lib/libz.a" *.o
cp "$top"/sources/zlib/zlib.h "$top"/sources/zlib/zconf.h "$top/libs/include"
cd "$top"

source_of pugixml
with_cmake pugixml
source_of freetype
with_cmake freetype -DZLIB_INCLUDE_DIR="$top/libs/include" -DZLIB_LIBRARY="$top/libs/lib/libz.a" -DFT_DISABLE_BZIP2=ON -DFT_DISABLE_PNG=ON -DFT_DISABLE_HARFBUZZ=ON -DFT_DISABLE_BROTLI=ON
source_of bullet
with_cmake bullet -DBUILD_BULLET2_DEMOS=OFF -DBUILD_CPU_DEMOS=OFF -DBUILD_OPENGL3_DEMOS=OFF -DBUILD_UNIT_TESTS=OFF \
    -DBUILD_EXTRAS=OFF -DUSE_GRAPHICAL_BENCHMARK=OFF -DINSTALL_LIBS=ON -DBUILD_PYBULLET=OFF -DBUILD_BULLET3=OFF -DUSE_GLUT=OFF
# Bookworm's source is missing in the archive. Without ways, bots and monsters of a page stand still, and its tests leave them out.
if source_of recastnavigation sid; then
    with_cmake recastnavigation -DRECASTNAVIGATION_DEMO=OFF -DRECASTNAVIGATION_TESTS=OFF -DRECASTNAVIGATION_EXAMPLES=OFF
else
    cp -r /usr/include/recastnavigation libs/include/
fi
wait $sdl
