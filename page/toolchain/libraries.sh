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

# Answers for the build of SDL, which would ask the compiler for each function of the C library, two seconds each.
known=""
for there in \
    ABS ACOS ACOSF ALLOCA1 ALLOCA2 ALLOCA_H ASIN ASINF ATAN ATAN2 ATAN2F ATANF ATOF ATOI BCOPY BSEARCH BUILTIN_ICONV CALLOC CEIL \
    CEILF COPYSIGN COPYSIGNF COS COSF CTYPE_H DLOPEN_IN_LIBC EXP EXPF FABS FABSF FLOAT_H FLOOR FLOORF FMOD FMODF FOPEN64 FREE FSEEKO \
    FSEEKO64 GETAUXVAL GETENV ICONV_H INDEX INTTYPES_H LIBM LIMITS_H LOG LOG10 LOG10F LOGF LROUND LROUNDF MALLOC MALLOC_H MATH_H \
    MEMCMP MEMCPY MEMMOVE MEMORY_H MEMSET MPROTECT M_PI NANOSLEEP O_CLOEXEC POLL POW POWF PUTENV QSORT REALLOC RINDEX ROUND ROUNDF \
    SA_SIGACTION SCALBN SCALBNF SETENV SETJMP SIGACTION SIGNAL_H SIN SINF SQRT SQRTF SSCANF STDARG_H STDDEF_H STDINT_H STDIO_H \
    STDLIB_H STRCASECMP STRCASESTR STRCHR STRCMP STRINGS_H STRING_H STRLCAT STRLCPY STRLEN STRNCASECMP STRNCMP STRRCHR STRSTR STRTOD \
    STRTOK_R STRTOL STRTOLL STRTOUL STRTOULL SYSCONF SYS_TYPES_H TAN TANF TRUNC TRUNCF UNSETENV VSNPRINTF VSSCANF WCHAR_H WCSCASECMP \
    WCSCMP WCSDUP WCSLEN WCSNCASECMP WCSNCMP WCSSTR _EXIT
do known="$known -DHAVE_$there=1"; done
for missing in \
    ALLOCA3 ELF_AUX_INFO ITOA LIBICONV LIBSAMPLERATE_H LINUX_INPUT_H NO_UNDEFINED SYSCTLBYNAME WCSLCAT WCSLCPY _I64TOA _LTOA \
    _STRICMP _STRLWR _STRNICMP _STRREV _STRUPR _UI64TOA _UITOA _ULTOA _WCSDUP _WCSICMP _WCSNICMP
do known="$known -DHAVE_$missing=0"; done
source_of libsdl2
with_cmake libsdl2 -DSDL_SHARED=OFF -DSDL_STATIC=ON -DSDL_TEST=OFF -DSDL_THREADS=OFF $known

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
