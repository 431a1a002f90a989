#!/usr/bin/env bash
# Whatever words follow ./run, the user's sounds stay as they are.
#   run.sh BUILD
set -euo pipefail
project=$(realpath "$(dirname "${BASH_SOURCE[0]}")/..")
folder=$(mktemp -dt "run XXXXXX")
trap 'rm -r "$folder"' EXIT

# A project with nothing left to install or to build
mkdir -p "$folder"/{project/{tools,build},songs/key=Am}
ln -s "$(realpath "$1")"/{tools,Zarvex.so,Zarvex.vst3} "$folder/project/build"
cp "$project/run" "$folder/project"
ln -s project/run "$folder"
cp "$project/tools/setup.sh" "$folder/project/tools"
echo 'install_missing() { :; }; build() { :; }' >>"$folder/project/tools/setup.sh"

songs=(song.wav "loop bpm=120.wav" bpm=120.WAV key=Am/take.wav preset=1.wav --output)
result=$folder/project/build/filtered.wav
cd "$folder/songs"
../run
for song in "${songs[@]}"; do
    head -c 9000 "$result" >"$song"
done

cksum ./*.* ./*/* >../sums
for song in "${songs[@]}"; do
    ../project/run "$song" "Filter 1 - Type=HP 24" | grep -F -- "$song,"
done
cksum ./*.* ./*/* | diff ../sums -

refuse() {
    echo "./run $*"
    ! ../project/run "$@" || exit 1
}
ln "$result" again.wav
cksum ./*.* ./*/* "$result" >../sums
refuse bpm=90.wav
refuse gone.wav
refuse ""
refuse key=Am
refuse song.wav bpm=120.WAV
refuse again.wav
cksum ./*.* ./*/* "$result" | diff ../sums -

# What an unknown name is answered with can be pasted.
refuse song.wav Cutoff=300 2>&1 | tail -n 1 | bash | grep "Filter 1 - Frequency"
