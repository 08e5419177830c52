# Steps that ./play and ./check share for the game in pages. They use the functions of tools/setup.sh.

page_packages=(emscripten llvm-19 xz-utils bzip2 libfast-float-dev)

# The compiler for pages serves all checkouts of a machine, until its recipe changes. build/toolchain leads to it.
make_toolchain() {
    local recipe made
    recipe=$(cat page/toolchain/{toolchain,libraries,sources}.sh page/toolchain/{system_libs.py,config_site.h} | sha256sum)
    made=${XDG_CACHE_HOME:-$HOME/.cache}/tessora/toolchain-${recipe:0:12}
    mkdir -p "$made"
    [ -L build/toolchain ] || rm -rf build/toolchain
    ln -sfn "$made" build/toolchain
    (
        flock 9
        [ ! -e "$made/done" ] || exit 0
        say "Making the compiler for pages (once, about ten minutes)"
        page/toolchain/toolchain.sh "$made" >"$made/log" 2>&1 && page/toolchain/libraries.sh "$made" >>"$made/log" 2>&1 || { tail -n 30 "$made/log" >&2; exit 1; }
        rm -rf "$made"/{sources,lists,libs/build}
        touch "$made/done"
    ) 9>"$made/lock"
}

# Leaves all that a browser needs in build/release/page.
build_page() {
    install_packages page-packages "${page_packages[@]}"
    build_programs release tessora tessora-server content
    make_toolchain
    [ -e build/toolchain/libs/lib/libDetour.a ] || say "The navigation library's source couldn't be had: bots of the page will stand still."
    say "Building the page"
    local log=build/page.log
    page/build.sh build/page "$PWD/build/release/page" "$(readlink -f build/toolchain)" >"$log" 2>&1 || { grep -v '^\[' "$log" >&2; return 1; }
    python3 page/lighten.py build/release/content/base.bundle build/release/page
    node page/pack.js build/release/page/{tessora.wasm,tessora.js,base.bundle,menu.bundle}
}
