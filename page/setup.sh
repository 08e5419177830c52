# What ./play and ./check share for the game in pages; it stands behind tools/setup.sh.

page_packages=(emscripten llvm-19 xz-utils bzip2 libfast-float-dev)

# Leaves all that a browser needs in build/release/page.
build_page() {
    install_packages page-packages "${page_packages[@]}"
    build_programs release tessora tessora-server content
    local log=build/page.log
    if [ ! -e build/toolchain/done ]; then
        say "Making the compiler for pages (once, about ten minutes)"
        (page/toolchain/toolchain.sh build/toolchain && page/toolchain/libraries.sh build/toolchain) >"$log" 2>&1 || { tail -n 30 "$log" >&2; return 1; }
        touch build/toolchain/done
    fi
    [ -e build/toolchain/libs/lib/libDetour.a ] || say "The navigation library's source couldn't be had: bots of the page will stand still."
    say "Building the page"
    page/build.sh build/page "$PWD/build/release/page" "$PWD/build/toolchain" >"$log" 2>&1 || { grep -v '^\[' "$log" >&2; return 1; }
    python3 page/lighten.py build/release/content/base.bundle build/release/page
}
