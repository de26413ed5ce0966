#!/bin/bash
# Builds the instrument for 64-bit Windows in build/windows and runs its tests under wine. ./test --windows calls it.
set -eo pipefail
cd "$(dirname "$0")/.."
. tools/build.sh

need $packages g++-mingw-w64-x86-64-posix libz-mingw-w64-dev googletest wine wine64 nasm dpkg-dev
quietly windows-libraries.log cmake/windows-libraries.sh build/windows-libraries

# Pictures and responses are made by programs that run here.
build test generators -DNORX_CHECKS=ON
build windows all -DNORX_CHECKS=ON -DCMAKE_TOOLCHAIN_FILE="$PWD/cmake/mingw-w64.cmake" \
    -DNORX_WIN_ROOT="$PWD/build/windows-libraries" -DNORX_NATIVE_BUILD="$PWD/build/test"

export WINEPREFIX=$PWD/build/wine WINEDEBUG=-all
unset DISPLAY WAYLAND_DISPLAY
mkdir -p "$WINEPREFIX"
wineserver -p60 || true
quietly wine.log wineboot -i

echo "Testing under wine"
ctest --test-dir build/windows --parallel "$(nproc)" --no-tests=error --output-on-failure </dev/null |
    grep -vE '^ +Start +[0-9]+: | Passed +[0-9.]+ sec$|^(Internal ctest|Test project)'
