# Shared by ./run, ./test and the Windows build; read with "." from the project's folder.

# What the instrument is built from. The fonts are carried inside it.
packages="g++ cmake ninja-build patch pkg-config ccache juce-modules-source fst-dev libboost-dev libfftw3-dev
          fonts-roboto-unhinted fonts-droid-fallback fonts-kaushanscript"
# What its tests need besides: windows are opened on a private display.
test_packages="libgtest-dev xvfb openbox imagemagick xdotool x11-utils libgl1-mesa-dri"

# What is built and installed belongs to whoever starts this.
if [ "$(id -u)" = 0 ] && [ "$(cat /proc/$PPID/comm 2>/dev/null)" = sudo ]; then
    echo "Start it without sudo: it asks for your password when it needs root." >&2
    exit 1
fi

# A service or a container may run without a home folder.
if [ -z "${HOME:-}" ] || [ ! -w "$HOME" ]; then
    HOME=$(getent passwd "$(id -u)" | cut -d: -f6) || true
    [ -n "$HOME" ] && [ -w "$HOME" ] || { HOME=$PWD/build/home; mkdir -p "$HOME"; }
    export HOME
fi

export CCACHE_BASEDIR=$PWD
export CCACHE_SLOPPINESS=pch_defines,time_macros,include_file_mtime,include_file_ctime
export CCACHE_DEPEND=1 CCACHE_INODECACHE=1      # or every file pays for reading the precompiled header once more

# quietly LOG COMMAND...: the command's output goes to build/LOG, and to the terminal only when it fails
quietly() {
    local log=build/$1
    shift
    mkdir -p build
    "$@" >"$log" 2>&1 </dev/null && return
    tail -n 60 "$log" >&2
    echo "Failed: $* (everything it said is in $log)" >&2
    return 1
}

# The framework is of this version everywhere, so that sound and window are, too. Where the machine's packages hold another,
# Debian 12's lies here, and the machine installs only the libraries that it uses.
framework=build/framework-7.0.5
framework_libraries="libasound2-dev libfreetype-dev libgl-dev libjpeg-dev libpng-dev libxcursor-dev libxinerama-dev
                     libxrandr-dev"

# lacks_framework: is that version neither here nor what this machine would install or has installed?
lacks_framework() {
    local offer
    [ ! -e $framework ] && ! compgen -G '/usr/lib/*/cmake/JUCE-7.0.5' >/dev/null || return
    offer=$(LC_ALL=C apt-cache policy juce-modules-source 2>/dev/null) || return 0
    [[ $offer = *'Candidate: '[0-9]* && $offer != *'Candidate: 7.0.5'* ]]
}

# need PACKAGE...: installs the Debian packages that are missing
need() {
    local package missing=() root=() size log=build/packages.log
    if lacks_framework; then
        echo "Fetching the framework (14 MB)"
        mkdir -p build
        cmake/framework.sh $framework >build/framework.log 2>&1 </dev/null || {
            echo "This needs Debian 12 or 13, and access to its packages (build/framework.log tells more)." >&2
            return 1
        }
    fi
    [ ! -e $framework ] || set -- ${*/#juce-modules-source/$framework_libraries}
    for package; do
        dpkg-query -W -f '${Status}' "$package" 2>/dev/null | grep -q ' installed$' || missing+=("$package")
    done
    [ ${#missing[@]} = 0 ] && return

    if [ "$(id -u)" != 0 ]; then
        echo "Packages are missing: ${missing[*]}"
        command -v sudo >/dev/null && sudo -v && root=(sudo) || {
            echo "Ask somebody who may install them for this, then start again:" >&2
            echo "    apt-get install --no-install-recommends ${missing[*]}" >&2
            return 1
        }
    fi

    # A source that is out of order may not matter: whether Debian's packages can be had shows when they are installed.
    # One that takes the call and says nothing would be waited for eight times, half a minute each.
    echo "Looking for the missing packages"
    mkdir -p build
    "${root[@]}" env LC_ALL=C apt-get -q -o Acquire::http::Timeout=10 -o Acquire::Retries=1 update >$log 2>&1 </dev/null ||
        true
    if lacks_framework; then        # a machine without package lists knows only now
        need "$@"
        return
    fi
    size=$(apt-get -qy --print-uris -o Debug::NoLocking=1 install --no-install-recommends "${missing[@]}" 2>/dev/null |
        awk '/^'\''/ { bytes += $3 } END { if (bytes) printf " (%d MB, up to a few minutes)", bytes / 1e6 + 1 }') || true
    echo "Installing ${missing[*]}$size"
    "${root[@]}" env LC_ALL=C DEBIAN_FRONTEND=noninteractive apt-get -qy -o DPkg::Lock::Timeout=600 \
        install --no-install-recommends "${missing[@]}" >>$log 2>&1 </dev/null && return

    echo "They can't be installed:" >&2
    { grep '^W: Failed to fetch' $log | tail -n 1; grep '^E: ' $log | tail -n 1; } >&2
    echo "(Everything that was said is in $log.)" >&2
    return 1
}

# A compiler may take more than a gigabyte: on a small machine fewer files are compiled at once.
export CMAKE_BUILD_PARALLEL_LEVEL=${CMAKE_BUILD_PARALLEL_LEVEL:-$(
    awk -v cores="$(nproc)" '/^MemAvailable/ { jobs = int ($2 / 1.2e6); print jobs < 1 ? 1 : jobs < cores ? jobs : cores }' \
        /proc/meminfo)}

# build NAME "TARGET..." CMAKE-OPTION...: builds the targets in build/NAME; only what changed since the last time
build() {
    local name=$1 targets=$2 quiet=(-- --quiet) first=
    shift 2
    [ -t 1 ] && quiet=()                    # on a terminal ninja shows one line that moves on
    [ -e "build/$name/build.ninja" ] || first=" (the first time it takes several minutes; you may interrupt it)"
    echo "Building in build/$name$first"
    quietly "$name.log" cmake -G Ninja -S . -B "build/$name" \
        -DCMAKE_C_COMPILER_LAUNCHER=ccache -DCMAKE_CXX_COMPILER_LAUNCHER=ccache "$@" &&
    cmake --build "build/$name" --target $targets "${quiet[@]}"
}

# build_checked test|address|thread "TARGET...": a build with the tests and the framework's checks, or a sanitizer too
build_checked() {
    local flags options=()
    case $1 in
        address) flags="-fsanitize=address,undefined -fno-sanitize-recover=undefined -D_GLIBCXX_ASSERTIONS" ;;
        thread)  flags="-fsanitize=thread" options=(-DNORX_GROUPS=OFF) ;;       # here a missing include shows
        *)       flags= ;;
    esac
    [ -z "$flags" ] || options+=(-DNORX_FLAGS_SET=ON "-DCMAKE_CXX_FLAGS=$flags -fno-omit-frame-pointer"
                                "-DCMAKE_CXX_FLAGS_RELEASE=-O1 -g1" "-DCMAKE_C_FLAGS_RELEASE=-O1 -g1"
                                "-DNORX_NATIVE_BUILD=$PWD/build/test")
    # Plug-in and host carry the same framework.
    export ASAN_OPTIONS="detect_odr_violation=0:suppressions='$PWD/tests/support/overlaps.txt'"
    export LSAN_OPTIONS="suppressions='$PWD/tests/support/leaks.txt':print_suppressions=0"
    export TSAN_OPTIONS="suppressions='$PWD/tests/support/races.txt'"
    export UBSAN_OPTIONS=print_stacktrace=1

    need $packages $test_packages
    # Under a sanitizer the pictures and responses would take many times as long: the plain build makes them.
    [ -z "$flags" ] || build test "norx_pictures norx_cabinets norx_reverbs" -DNORX_CHECKS=ON
    build "$1" "$2" -DNORX_CHECKS=ON "${options[@]}"
}

# install_plugin NAME: puts the plug-in of build/NAME where workstations look for it, and names the places in $vst3 and
# $vst2. An older copy is removed, not written over: a workstation may be playing it. Every build gets an old date, since
# Ardour opens songs without a plug-in that is newer than its last scan (it would have to scan if the buses changed), but
# another than the last one, by which other workstations see that it has changed.
install_plugin() {
    local format built installed sum
    vst3="$HOME/.vst3/Norx Guitar.vst3"
    vst2="$HOME/.vst/Norx Guitar.so"
    for format in "VST3:$vst3" "VST:$vst2"; do
        installed=${format#*:}
        built=build/$1/plugin/Norx_artefacts/Release/${format%%:*}/${installed##*/}
        diff -rq "$built" "$installed" >/dev/null 2>&1 || {
            mkdir -p "${installed%/*}"
            rm -rf "$installed"
            cp -r "$built" "$installed"
        }
        read -r sum _ < <(find "$installed" -name '*.so' -exec cksum {} +)
        find "$installed" -exec touch -d "@$((sum % 900000000))" {} +
    done
}

# use_own_home NAME: from here on nobody sees this user's files or screen. HOME is a new folder in which the programs of
# build/NAME have installed the instrument; only the recorded guitar is kept for the next time.
use_own_home() {
    HOME=$(mktemp -d)
    trap "kill \$(jobs -p) 2>/dev/null || true; rm -rf ${HOME@Q}" EXIT
    unset WAYLAND_DISPLAY XDG_CONFIG_HOME XDG_CACHE_HOME
    export DISPLAY=none         # without a name the framework looks for display 0, in whichever program it is loaded
    mkdir -p "$HOME/Documents/Vantrel/NORX" build/library
    ln -s "$PWD/build/library" "$HOME/Documents/Vantrel/NORX/Library"
    quietly setup.log "build/$1/tools/setup/norx_setup"
    "build/$1/tools/library/norx_library"
}
