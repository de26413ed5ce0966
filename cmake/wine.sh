#!/bin/bash
# wine.sh PROGRAM ARGUMENT...: runs a Windows program with a home and a temporary folder of its own, as ctest runs every
# test. WINEHOME and its like become HOME there; the folders for documents and settings follow it (cmake/windows.sh).
home=$(mktemp -d)
trap 'rm -rf "$home"' EXIT
export WINEHOME="Z:${home//\//\\}"
export WINETEMP=$WINEHOME WINETMP=$WINEHOME
wine "$@"
