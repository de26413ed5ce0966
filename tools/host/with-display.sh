#!/bin/sh
# with-display.sh COMMAND...
# Runs a command on a private display of its own, with a window manager, and ends both afterwards.
end() { kill $manager $server 2>/dev/null; wait $server 2>/dev/null; }
trap end EXIT
trap 'exit 130' INT TERM HUP

# Never display 0: programs without a display look there, and would go down with ours.
number=$((100 + $$ % 50000))
while [ -e "/tmp/.X11-unix/X$number" ]; do number=$((number + 1)); done

# Should this script be killed, the kernel ends its display too (pdeathsig).
setpriv --pdeathsig TERM Xvfb ":$number" -screen 0 1600x1000x24 +extension GLX -noreset -nolisten tcp >/dev/null 2>&1 &
server=$!
DISPLAY=:$number
export DISPLAY

# wait_for PROGRAM COMMAND...: until the command succeeds, ten seconds at the most
wait_for() {
    program=$1 tries=0
    shift
    until "$@" >/dev/null 2>&1; do
        tries=$((tries + 1))
        if [ $tries -gt 200 ] || ! kill -0 $server 2>/dev/null; then echo "$program doesn't start" >&2; exit 1; fi
        sleep 0.05
    done
}

wait_for Xvfb xdpyinfo
setpriv --pdeathsig TERM openbox --sm-disable >/dev/null 2>&1 &
manager=$!
wait_for openbox sh -c "xprop -root _NET_SUPPORTING_WM_CHECK | grep -q 'window id'"

"$@"
