#!/usr/bin/env bash
# Every sheet of the gallery can be shown, small and large.
#   gallery.sh GALLERY
set -euo pipefail
folder=$(mktemp -d)
coproc Xvfb -displayfd 1 -screen 0 3200x2400x24 -nolisten tcp 2>/dev/null
trap 'kill "$COPROC_PID"; rm -r "$folder"' EXIT
read -r number <&"${COPROC[0]}"
for zoom in 0.8 2; do
    DISPLAY=:$number "$1" "$zoom" "$folder"
done
ls -l "$folder"
