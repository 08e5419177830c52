# Steps that ./play and ./check share: installing missing packages, building the programs, building the content. Everything
# said here goes to standard error, since standard output belongs to the programs.

say() { printf '\033[1m%s\033[0m\n' "$*" >&2; }

packages=(
    clang-19 libclang-rt-19-dev lld-19 clang-format-19 cmake ninja-build ccache pkg-config git
    libsdl2-dev libepoxy-dev libegl1 libgl1-mesa-dri libbullet-dev librecast-dev libopenal-dev libstb-dev libfreetype-dev
    libcurl4-openssl-dev libboost1.81-dev nlohmann-json3-dev libpugixml-dev zlib1g-dev
    libssl-dev libglm-dev libsqlite3-dev
    librsvg2-bin vorbis-tools fonts-play fonts-dejavu-core
    libgtest-dev libgmock-dev libbenchmark-dev
)

# A start as root leaves files that nobody else can change.
check_folder() {
    local folder=$PWD/build foreign
    mkdir -p build 2>/dev/null || folder=$PWD
    foreign=$(find "$folder" ! -type l ! -writable -print -quit 2>/dev/null)
    [ -n "$foreign" ] || return 0
    say "$(id -un) can't build the game: $foreign belongs to $(stat -c %U "$foreign"). Run this as root, then start again:"
    say "    chown -R $(id -un): '$folder'"
    return 1
}

# install_packages [STAMP PACKAGE…]: the ones above, or these.
install_packages() {
    check_folder || return
    local stamp=build/${1:-packages} missing=()
    shift || true
    [ $# -gt 0 ] || set -- "${packages[@]}"
    [ "$stamp" -nt tools/setup.sh ] && return
    mkdir -p build
    for package; do
        [ "$(dpkg-query -W -f '${db:Status-Status}' "$package" 2>/dev/null)" = installed ] || missing+=("$package")
    done
    if [ ${#missing[@]} -gt 0 ]; then
        local as_root=()
        [ "$(id -u)" = 0 ] || as_root=(sudo)
        if [ "$(id -u)" != 0 ] && ! command -v sudo >/dev/null; then
            say "Packages are missing, and there is no sudo. Install them as root, then start again:"
            say "    apt-get install ${missing[*]}"
            return 1
        fi
        say "Installing from Debian's packages: ${missing[*]}"
        {
            "${as_root[@]}" apt-get update -qq &&
                "${as_root[@]}" env DEBIAN_FRONTEND=noninteractive apt-get install -y -qq --no-install-recommends "${missing[@]}"
        } >"$stamp.log" 2>&1 || { tail -n 30 "$stamp.log" >&2; return 1; }
    fi
    touch "$stamp"
}

# build_programs PRESET [TARGET…]
build_programs() {
    local preset=$1 log
    shift
    mkdir -p build
    log=build/$preset.log
    if [ ! -f "build/$preset/build.ninja" ]; then
        say "Configuring (the first build takes some minutes)"
        cmake --preset "$preset" >"$log" 2>&1 || { cat "$log" >&2; return 1; }
    fi
    if [ -t 2 ]; then
        ninja -C "build/$preset" "$@" >&2
    else
        ninja -C "build/$preset" "$@" >"$log" 2>&1 || { grep -vE '^\[[0-9]+/' "$log" >&2; return 1; }
    fi
}
