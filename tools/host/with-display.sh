#!/bin/sh
# with-display.sh COMMAND...
# Runs a command on a private display of its own, with a window manager, and ends both afterwards.
server= manager= ready= attempts=0
end() {
    kill $manager $server 2>/dev/null
    kill -CONT $manager 2>/dev/null         # a test that broke off may have left it paused
    wait $server 2>/dev/null
    rm -f "$ready"
}
trap end EXIT
trap 'exit 130' INT TERM HUP

# Never display 0: programs without a display look there, and would go down with ours.
number=$((100 + $$ % 50000))
ready=$(mktemp)

# Another script may take the same number at the same moment: only our own server's word counts.
until [ -s "$ready" ]; do
    if ! kill -0 "$server" 2>/dev/null; then
        attempts=$((attempts + 1))
        if [ $attempts -gt 10 ]; then echo "Xvfb doesn't start" >&2; exit 1; fi
        number=$((number + 1))
        while [ -e "/tmp/.X11-unix/X$number" ]; do number=$((number + 1)); done

        # Should this script be killed, the kernel ends its display too (pdeathsig).
        setpriv --pdeathsig TERM Xvfb ":$number" -displayfd 3 -screen 0 1600x1000x24 +extension GLX -noreset \
            -nolisten tcp 3>"$ready" >/dev/null 2>&1 &
        server=$!
    fi
    sleep 0.05
done
DISPLAY=:$number
export DISPLAY

# The window manager names itself before it looks after windows; its start-up command comes afterwards.
setpriv --pdeathsig TERM openbox --sm-disable --startup "xprop -root -f MANAGED 8s -set MANAGED yes" >/dev/null 2>&1 &
manager=$!
until xprop -root MANAGED 2>/dev/null | grep -q yes; do
    if ! kill -0 $manager 2>/dev/null; then echo "openbox doesn't start" >&2; exit 1; fi
    sleep 0.05
done
rm -f "$ready"

"$@"
