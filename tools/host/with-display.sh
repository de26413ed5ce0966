#!/bin/sh
# with-display.sh COMMAND...
# Runs a command on a private display of its own, with a window manager, and ends both afterwards.
folder=$(mktemp -d) || exit 1
number=$folder/display

end() { kill $manager $server 2>/dev/null; wait $server 2>/dev/null; rm -rf "$folder"; }
trap end EXIT
trap 'exit 130' INT TERM HUP

# Should this script be killed, the kernel ends its display too (pdeathsig).
setpriv --pdeathsig TERM Xvfb -displayfd 3 -screen 0 1600x1000x24 +extension GLX -noreset -nolisten tcp \
    3>"$number" >/dev/null 2>&1 &
server=$!
tries=0
until [ -s "$number" ]; do
    tries=$((tries + 1))
    if [ $tries -gt 200 ] || ! kill -0 $server 2>/dev/null; then echo "Xvfb doesn't start" >&2; exit 1; fi
    sleep 0.05
done
DISPLAY=:$(cat "$number")
export DISPLAY

setpriv --pdeathsig TERM openbox --sm-disable >/dev/null 2>&1 &
manager=$!
tries=0
until xprop -root _NET_SUPPORTING_WM_CHECK 2>/dev/null | grep -q 'window id'; do
    tries=$((tries + 1))
    if [ $tries -gt 200 ]; then echo "openbox doesn't start" >&2; exit 1; fi
    sleep 0.05
done

"$@"
