#!/bin/bash
# windows-libraries.sh FOLDER: builds png, jpeg and FFTW for Windows as static libraries, from Debian's source packages.
set -e
here=$(cd "$(dirname "$0")" && pwd)
mkdir -p "$1"
root=$(cd "$1" && pwd)
sources="libpng1.6 libjpeg-turbo fftw3"
[ "$(cat "$root/done" 2>/dev/null)" = "$sources" ] && exit 0       # an older folder may lack one

mkdir -p "$root/src"
(cd "$root/src" && "$here/debian-12.sh" source $sources > /dev/null)

build()
{
    local name=$1 source=$2
    shift 2
    cmake -G Ninja -S "$source" -B "$root/build/$name" -DCMAKE_TOOLCHAIN_FILE="$here/mingw-w64.cmake" \
        -DNORX_WIN_ROOT="$root" -DCMAKE_INSTALL_PREFIX="$root" -DCMAKE_BUILD_TYPE=Release -DBUILD_SHARED_LIBS=OFF \
        -DCMAKE_POLICY_DEFAULT_CMP0074=NEW "$@" > "$root/$name.log" 2>&1 &&
    ninja -C "$root/build/$name" install >> "$root/$name.log" 2>&1 || { tail -20 "$root/$name.log"; exit 1; }
}
build png "$root"/src/libpng1.6-*/ -DPNG_SHARED=OFF -DPNG_TESTS=OFF -DPNG_EXECUTABLES=OFF
build jpeg "$root"/src/libjpeg-turbo-*/ -DENABLE_SHARED=OFF -DWITH_TURBOJPEG=OFF
build fftw "$root"/src/fftw3-*/ -DENABLE_FLOAT=ON -DENABLE_SSE2=ON -DBUILD_TESTS=OFF -DDISABLE_FORTRAN=ON \
    -DCMAKE_C_FLAGS=-DWITH_OUR_MALLOC -DCMAKE_C_FLAGS_RELEASE=-O2
# The framework needs jpegint.h, which upstream doesn't install, and 'boolean' inside its own namespace.
cp "$root"/src/libjpeg-turbo-*/jpegint.h "$root/include/"
sed -i 's/__RPCNDR_H__/NORX_NO_BOOLEAN/' "$root/include/jconfig.h"
rm -rf "$root/src" "$root/build"
echo "$sources" > "$root/done"
