# Sourced by run, test and others: installs the Debian packages that are missing and builds.
set -euo pipefail
cd "$(dirname "${BASH_SOURCE[0]}")/.."

packages=(g++ cmake ninja-build pkg-config zlib1g-dev libpng-dev libfreetype-dev libflac-dev libmpg123-dev
    libx11-dev libxinerama-dev fonts-roboto-unhinted)
test_packages=(libgtest-dev libxtst-dev xvfb x11-xserver-utils openbox xclip fonts-dejavu-core)

# On a terminal, the last line that came; elsewhere nothing.
show_progress() {
    if [ -t 1 ]; then
        awk -F: '/^(dl|pm)status:/ { printf "\r\033[K%3d %% %s", $3, $4; fflush() } END { printf "\r\033[K" }'
    else
        cat >/dev/null
    fi
}

install_missing() {
    local missing=()
    for package in "${packages[@]}" "$@"; do
        dpkg-query -W -f '${Status}' "$package" 2>/dev/null | grep -q 'ok installed' || missing+=("$package")
    done
    [ ${#missing[@]} -eq 0 ] && return
    local root=()
    [ "$(id -u)" -eq 0 ] || root=(sudo)
    if ! type "${root[@]}" apt-get >/dev/null 2>&1; then
        printf '%s\n' "Packages are missing. As root, run" "    apt-get install ${missing[*]}" >&2
        return 1
    fi
    echo "Installing ${missing[*]}"
    local wait=(-o DPkg::Lock::Timeout=600) # another installation may be running
    "${root[@]}" apt-get "${wait[@]}" update -qq || true # one source may be out of date, the others will do
    "${root[@]}" env DEBIAN_FRONTEND=noninteractive apt-get "${wait[@]}" install -y -qq --no-install-recommends \
        -o APT::Status-Fd=1 "${missing[@]}" | show_progress
}

# build PRESET [OPTION…] [-- TARGET…]: prints only what went wrong, and on a terminal how far it is
build() {
    local preset=$1 folder=build options=() log
    shift
    [ "$preset" = default ] || folder=build/$preset
    while [ $# -gt 0 ] && [ "$1" != -- ]; do
        options+=("$1")
        shift
    done
    if [ -e "$folder" ] && [ ! -O "$folder" ]; then
        echo "$PWD/$folder belongs to $(stat -c %U "$folder"). Remove it, or build as that user." >&2
        return 1
    fi
    local cache=$folder/CMakeCache.txt
    if [ -e "$cache" ] && ! grep -qxF "CMAKE_HOME_DIRECTORY:INTERNAL=$PWD" "$cache"; then
        options+=(--fresh) # this folder was moved
    fi
    # An option that can't be met stays in the cache, so a failure is tried once more without it.
    local configure=(cmake --preset "$preset" "${options[@]}")
    local build=(cmake --build --preset "$preset" ${1:+--target "${@:2}"})
    if ! log=$({ "${configure[@]}" || "${configure[@]}" --fresh; } 2>&1) ||
        { [ ! -t 1 ] && ! log=$("${build[@]}" 2>&1); }; then
        printf '%s\n' "$log" | tail -n 60 >&2
        return 1
    fi
    [ ! -t 1 ] || "${build[@]}"
}
