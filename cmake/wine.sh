#!/bin/bash
# wine.sh PROGRAM ARGUMENT...: runs a Windows program in a home folder of its own, as ctest runs every test.
home=$(mktemp -d)
trap 'rm -rf "$home"' EXIT
export USERPROFILE="Z:${home//\//\\}" NORX_HOME="Z:${home//\//\\}"
mkdir -p "$home/Documents" "$home/AppData/Roaming"
wine "$@"
