# Sourced by run, test and .ci/run: installs the Debian packages that are missing and builds.
set -euo pipefail
cd "$(dirname "${BASH_SOURCE[0]}")/.."

packages=(g++ cmake ninja-build pkg-config zlib1g-dev libpng-dev libfreetype-dev libflac-dev libmpg123-dev
    libx11-dev libxinerama-dev libxtst-dev xvfb openbox xclip libgtest-dev
    fonts-dejavu-core fonts-roboto-unhinted python3)

install_missing() {
    local missing=()
    for package in "${packages[@]}" "$@"; do
        dpkg-query -W -f '${Status}' "$package" 2>/dev/null | grep -q 'ok installed' || missing+=("$package")
    done
    [ ${#missing[@]} -eq 0 ] && return
    echo "Installing ${missing[*]}"
    local root=()
    [ "$(id -u)" -eq 0 ] || root=(sudo)
    if ! type "${root[@]}" apt-get >/dev/null; then
        echo "That takes apt-get, and the rights of root or sudo." >&2
        return 1
    fi
    local wait=(-o DPkg::Lock::Timeout=600) # another installation may be running
    "${root[@]}" apt-get "${wait[@]}" update -qq
    "${root[@]}" env DEBIAN_FRONTEND=noninteractive apt-get "${wait[@]}" install -y -qq --no-install-recommends \
        "${missing[@]}" >/dev/null
}

# build [preset] [targets…]: prints only what went wrong
build() {
    local preset=${1:-default}
    shift || true
    local log
    log=$(mktemp)
    if cmake --preset "$preset" >"$log" 2>&1 &&
        cmake --build --preset "$preset" ${1:+--target "$@"} >"$log" 2>&1; then
        rm -f "$log"
        return
    fi
    tail -n 60 "$log" >&2
    rm -f "$log"
    return 1
}
