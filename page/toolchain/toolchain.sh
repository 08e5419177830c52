#!/bin/sh
# Makes the compiler for pages in FOLDER, "toolchain.sh FOLDER": Debian's Emscripten is too old to know C++20, so it gets clang 19 and the
# C++ library of LLVM 19. A Debian whose Emscripten has both needs none of this folder but libraries.sh.
set -e
here=$(cd "$(dirname "$0")" && pwd)
mkdir -p "$1" && cd "$1"
. "$here/sources.sh"

[ -e sources/llvm-toolchain-19_*.orig.tar.xz ] || fetch_source llvm-toolchain-19
tar xf sources/llvm-toolchain-19_*.orig.tar.xz --wildcards --strip-components=1 \
    '*/libcxx/src' '*/libcxx/include' '*/libcxxabi/src' '*/libcxxabi/include' '*/libunwind/src' '*/libunwind/include'

rm -rf em && cp -a /usr/share/emscripten em
rm -rf em/cache/sysroot_install.stamp em/cache/build em/cache/sysroot/include/c++ em/cache/sysroot/include/*unwind*
rm -f em/cache/sysroot/lib/wasm32-emscripten/libc++* em/cache/sysroot/lib/wasm32-emscripten/libunwind*
for part in libcxx libcxxabi libunwind; do
    rm -rf em/system/lib/$part && mkdir em/system/lib/$part
    cp -r $part/src $part/include em/system/lib/$part
done
cp "$here/config_site.h" em/system/lib/libcxx/include/__config_site
cp em/system/lib/libcxx/include/__config_site em/system/lib/libcxx/
cat > em/system/lib/libcxx/include/__assertion_handler <<'H'
#ifndef _LIBCPP___ASSERTION_HANDLER
#define _LIBCPP___ASSERTION_HANDLER
#include <__config>
#include <__verbose_abort>
#define _LIBCPP_ASSERTION_HANDLER(message) _LIBCPP_VERBOSE_ABORT("%s", message)
#endif
H
python3 "$here/system_libs.py" em/tools/system_libs.py
sed -i "s/^EXPECTED_LLVM_VERSION = .*/EXPECTED_LLVM_VERSION = '19.1'/" em/tools/shared.py

cat > config <<C
EMSCRIPTEN_ROOT = '$top/em'
LLVM_ROOT = '/usr/bin'
BINARYEN_ROOT = '/usr'
NODE_JS = '$(command -v node || command -v nodejs)'
CACHE = '$top/em/cache'
FROZEN_CACHE = False
LLVM_ADD_VERSION = '19'
CLANG_ADD_VERSION = '19'
C
cat > env <<C
export NODE_PATH=/usr/share/nodejs EM_CONFIG=$top/config EM_IGNORE_SANITY=1 PATH=$top/em:\$PATH
export EM_COMPILER_WRAPPER=/usr/bin/ccache CCACHE_SLOPPINESS=pch_defines,time_macros
C
for tool in emcc em++ emar emranlib em-config embuilder emcmake emconfigure emmake emnm; do
    printf '#!/bin/sh\nexec python3 %s/em/%s.py "$@"\n' "$top" "$tool" > em/$tool && chmod +x em/$tool
done
