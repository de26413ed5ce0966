#!/bin/bash
# Builds the instrument for 64-bit Windows and runs its tests under wine. ./test --windows calls it.
# What a Windows user needs is in build/Norx Guitar for Windows afterwards.
set -eo pipefail
cd "$(dirname "$0")/.."
. tools/build.sh

need $packages $test_packages g++-mingw-w64-x86-64-posix libz-mingw-w64-dev googletest wine wine64 nasm dpkg-dev
quietly windows-libraries.log cmake/windows-libraries.sh build/windows-libraries

# The native build comes first: it makes the pictures and responses that both carry.
build test same_sound -DNORX_CHECKS=ON
build windows all -DNORX_CHECKS=ON -DCMAKE_TOOLCHAIN_FILE="$PWD/cmake/mingw-w64.cmake" \
    -DNORX_WIN_ROOT="$PWD/build/windows-libraries" -DNORX_NATIVE_BUILD="$PWD/build/test"

product="build/Norx Guitar for Windows"
rm -rf "$product"
mkdir -p "$product/Programs"
cp -r "build/windows/plugin/Norx_artefacts/Release/VST3/Norx Guitar.vst3" \
    "build/windows/plugin/Norx_artefacts/Release/VST/Norx Guitar.dll" LICENSE "$product"
cp build/windows/tools/setup/norx_setup.exe build/windows/tools/library/norx_library.exe "$product/Programs"
sed 's/$/\r/' "tools/setup/Set up.cmd" >"$product/Set up.cmd"
sed -n '/^1\. copy/,/^## /{/^## /!p}' README.md | tr '`' '"' | sed 's/$/\r/' >"$product/Read me.txt"
# Whoever passes the folder on owes the notices of what is linked into the programs.
mkdir "$product/Notices"
for package in juce-modules-source fst-dev libfftw3-dev libboost-dev libpng-dev libjpeg62-turbo-dev zlib1g-dev \
               mingw-w64-x86-64-dev gcc-mingw-w64-x86-64-posix-runtime \
               fonts-roboto-unhinted fonts-droid-fallback fonts-kaushanscript; do
    notice=/usr/share/doc/$package/copyright
    [ ! -e "$framework$notice" ] || notice=$framework$notice
    cp "$notice" "$product/Notices/$package.txt"
done

# A Windows of our own, whose folders follow HOME: every test has its own (cmake/wine.sh).
# Under an older locale wine finds no folder with accents.
export LC_ALL=C.UTF-8
export WINEPREFIX=$PWD/build/wine WINEDEBUG=-all
export WINEDLLOVERRIDES=winedbg.exe=d       # a program that crashes ends, instead of waiting in a debugger
unset DISPLAY WAYLAND_DISPLAY
mkdir -p "$WINEPREFIX"
trap 'wineserver -k || true' EXIT
quietly wine.log wineboot -i
# Wine links the desktop and other folders to the HOME of the first run. Once that has gone, file dialogs crash.
find "$WINEPREFIX/drive_c/users" -type l -exec ln -sfn "$WINEPREFIX" {} \;
for folder in Personal AppData "Local AppData"; do
    quietly wine.log wine reg add 'HKCU\Software\Microsoft\Windows\CurrentVersion\Explorer\User Shell Folders' \
        /v "$folder" /t REG_EXPAND_SZ /d %HOME% /f
done
for variable in TEMP TMP; do
    quietly wine.log wine reg add 'HKCU\Environment' /v $variable /t REG_EXPAND_SZ /d %HOME% /f
done
wineserver -k       # its desktop has no display: the tests get another

# The server stays from test to test. Its services start before the first one, or that would wait for their end.
# The windows of tests that run side by side may cover each other: hence a second attempt, one at a time.
echo "Testing under wine"
rm -f build/windows/Testing/Temporary/LastTestsFailed.log
tools/host/with-display.sh bash -c '(wineserver -p60; wine cmd /c exit) >build/wine.log 2>&1
                                    "$@" --parallel "$(nproc)" || "$@" --rerun-failed' - \
    ctest --test-dir build/windows --no-tests=error --output-on-failure </dev/null |
    grep -vE '^ +Start +[0-9]+: | Passed +[0-9.]+ sec$|^(Internal ctest|Test project)'

echo "Comparing the sound with Linux's"
NORX_BUILD=$PWD/build/test NORX_WINDOWS_BUILD=$PWD/build/windows \
    quietly same-sound.log build/test/tests/windows/same_sound
