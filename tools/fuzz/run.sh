#!/usr/bin/env bash
# Runs each fuzzer for some seconds (default 60). What it learns stays in the build folder for the next run.
set -e
cd "$(dirname "$0")/../.."
build=build/fuzz
cmake -B "$build" -G Ninja -DCMAKE_CXX_COMPILER=clang++ -DBUILD_TESTS=ON \
    -DSANITIZE=fuzzer-no-link,address,undefined >/dev/null
cmake --build "$build" --target fuzz_xml fuzz_package fuzz_audiofile
for name in xml package audiofile; do
    dict=markup
    [ $name = audiofile ] && dict=audio
    mkdir -p "$build/corpus_$name"
    "$build/tools/fuzz/fuzz_$name" -max_total_time="${1:-60}" -max_len=16384 -timeout=10 -rss_limit_mb=1500 \
        -dict=tools/fuzz/$dict.dict -artifact_prefix="$build/" -print_final_stats=1 "$build/corpus_$name"
done
