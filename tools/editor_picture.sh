#!/usr/bin/env bash
# Takes the README's picture of the editor from the running plug-in.
#   tools/editor_picture.sh [OUT.png]
source "$(dirname "${BASH_SOURCE[0]}")/setup.sh"
picture=${1:-assets/editor.png}
install_missing xvfb imagemagick
build default -- Zarvex_plugin host make_presets
build/tools/presets/make_presets --state "Tempo Sweep" build/picture.state
folder=$(mktemp -d)
trap 'kill %2 %1 2>/dev/null; rm -r "$folder"' EXIT
Xvfb -displayfd 5 -screen 0 1600x1200x24 5>"$folder/display" 2>/dev/null &
until [ -s "$folder/display" ]; do sleep 0.1; done
DISPLAY=:$(cat "$folder/display")
export DISPLAY XDG_DATA_HOME=$folder
build/tools/host/host --editor --load-state build/picture.state build/Zarvex.vst3 >/dev/null &
sleep 5
import -window root "$folder/screen.png"
convert "$folder/screen.png" -trim +repage -strip -define png:compression-level=9 "$picture"
