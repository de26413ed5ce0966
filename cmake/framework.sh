#!/bin/bash
# framework.sh FOLDER: fetches the framework as Debian 12 has it, for machines whose own packages hold another version.
set -e
folder=$(realpath -m "$1")
here=$(cd "$(dirname "$0")" && pwd)
dpkg --compare-versions "$(dpkg-query -W -f '${Version}' libc6)" ge 2.36 || {
    echo "Its program needs the C library of Debian 12."
    exit 1
}

rm -rf "$folder.new"
mkdir -p "$folder.new"
cd "$folder.new"
"$here/debian-12.sh" download juce-modules-source juce-modules-source-data
for package in *.deb; do
    dpkg -x "$package" .
    rm "$package"
done
cd usr/lib/*/cmake/JUCE-7.0.5
sed -i 's|"/usr/|"${CMAKE_CURRENT_LIST_DIR}/../../../../|' JUCEConfig.cmake LV2_HELPER-none.cmake
mv "$folder.new" "$folder"
