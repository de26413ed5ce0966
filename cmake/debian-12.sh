#!/bin/bash
# debian-12.sh download|source PACKAGE...: puts packages of Debian 12, or their sources, into this folder, whichever Debian
# the machine has. They come from where its own packages come from, and its own package lists stay as they are.
set -e
apt=$(mktemp -d)
trap 'rm -rf "$apt"' EXIT
mkdir -p "$apt"/lists/partial "$apt"/cache/archives/partial
[ "$1" = source ] && kind=deb-src || kind=deb
apt-get indextargets --no-release-info --format '$(REPO_URI)' 'Created-By: Packages' | grep -v ^cdrom: | sort -u |
    sed "s|.*|$kind [signed-by=/usr/share/keyrings/debian-archive-keyring.gpg] & bookworm main|" >"$apt/sources.list"
options=(-q -o Dir::Etc::sourcelist="$apt/sources.list" -o Dir::Etc::sourceparts=- -o Dir::State::lists="$apt/lists"
         -o Dir::State::status=/dev/null        # or it would look for the versions that are installed
         -o Dir::Cache="$apt/cache" -o APT::Sandbox::User=root -o Acquire::Languages=none
         -o Acquire::http::Timeout=10 -o Acquire::Retries=1)
apt-get "${options[@]}" update || true      # not every source of the machine's has Debian 12
apt-get "${options[@]}" "$@"
