#!/bin/bash
# wine.sh PROGRAM ARGUMENT...: runs a Windows program with a home folder of its own, as ctest runs every test. WINEHOME
# becomes HOME there; the folders for documents, settings and temporary files follow it (cmake/windows.sh).
home=$(mktemp -d)
export WINEHOME="Z:${home//\//\\}"
[ -z "$NORX_TABS" ] || export NORX_TABS="Z:${NORX_TABS//\//\\}"

# Through a file: helpers that wine starts on the way inherit the output, and ctest would wait for the last of them.
output=$(mktemp)
trap 'rm -rf "$home" "$output"' EXIT
# On a busy machine wine now and then ends before the program has begun: with 1, and without a word.
for attempt in 1 2 3; do
    wine "$@" >"$output" 2>&1 &
    tail --lines=+1 --follow --sleep-interval=0.05 --pid=$! "$output"
    wait $! && status=0 || status=$?
    [ $status = 1 ] && [ ! -s "$output" ] || break
done
exit $status
