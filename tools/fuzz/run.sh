#!/usr/bin/env bash
# run.sh [seconds [name…]]: runs each fuzzer for some seconds (default 60), from where it stopped the last time.
source "$(dirname "${BASH_SOURCE[0]}")/../setup.sh"
seconds=${1:-60}
names=("${@:2}")
[ ${#names[@]} -gt 0 ] || names=(xml package audiofile png tga mask)
declare -A dictionaries=([xml]=markup [package]=markup [audiofile]=audio)
build=build/fuzz
install_missing clang-19 libclang-rt-19-dev
build fuzz -- "${names[@]/#/fuzz_}"
for name in "${names[@]}"; do
    dictionary=${dictionaries[$name]-}
    mkdir -p "$build/corpus_$name"
    "$build/tools/fuzz/fuzz_$name" -max_total_time="$seconds" -max_len=16384 -timeout=10 -rss_limit_mb=1500 \
        ${dictionary:+-dict=tools/fuzz/$dictionary.dict} -artifact_prefix="$build/" -print_final_stats=1 \
        "$build/corpus_$name"
done
