#!/bin/bash
# wine.sh PROGRAM ARGUMENT...: runs a Windows program with a home folder of its own, as ctest runs every test. WINEHOME
# becomes HOME there; the folders for documents, settings and temporary files follow it (cmake/windows.sh).
home=$(mktemp -d)
trap 'rm -rf "$home"' EXIT
export WINEHOME="Z:${home//\//\\}"
wine "$@"
