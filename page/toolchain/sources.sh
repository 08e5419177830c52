# Shared by toolchain.sh and libraries.sh, in the toolchain's folder: "source_of PACKAGE [SUITE]" unpacks a package's source from the
# archive of this machine's packages into sources/PACKAGE. The machine's own lists of packages stay as they are.
top=$PWD
mkdir -p sources lists/partial
signed=/usr/share/keyrings/debian-archive-keyring.gpg
archive=$(apt-get indextargets --format '$(REPO_URI)' 'Created-By: Packages' 'Codename: bookworm' | head -1)
for suite in bookworm sid; do echo "deb-src [signed-by=$signed] $archive $suite main"; done >sources.list
source_apt() {
    apt-get -o Dir::Etc::SourceList="$top/sources.list" -o Dir::Etc::SourceParts=/dev/null -o Dir::State::Lists="$top/lists" "$@"
}
fetch_source() {    # PACKAGE [SUITE]
    [ -e lists/done ] || { source_apt update -qq && touch lists/done; }
    # The archive lacks the small files of some packages. The source itself is what counts.
    source_apt source --print-uris "$1/${2:-bookworm}" | tr -d "'" | grep -E '\.orig\.tar\.[a-z0-9]+ ' | while read -r address file size digest; do
        [ -e "sources/$file" ] || /usr/lib/apt/apt-helper download-file "$address" "sources/$file" "$digest" || exit 1
    done
}
source_of() {
    [ -d "sources/$1" ] && return
    fetch_source "$@" || return 1
    mkdir "sources/$1" && tar xf "$(ls "sources/$1"_*.orig.tar.?z* | head -1)" -C "sources/$1" --strip-components=1
}
