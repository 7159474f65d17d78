#!/usr/bin/env bash
# Starts a program in a real window, waits until it is seen, closes it as a user would and expects a clean end.
set -u
home=$(mktemp -d)
trap 'rm -rf "$home"' EXIT
export XDG_DATA_HOME=$home XDG_CACHE_HOME=$home XDG_CONFIG_HOME=$home XDG_RUNTIME_DIR=$home QT_QPA_PLATFORM=xcb
export ASAN_OPTIONS=detect_leaks=0 # graphics drivers are gone again before leaks could be told apart

xvfb-run -a -s "-screen 0 1280x900x24 -noreset" bash -c '
  openbox &>/dev/null &
  "$@" & program=$!
  for ((try = 0; try < 300; ++try)); do # a search fails when some window goes meanwhile
    window=$(xdotool search --onlyvisible --pid $program 2>/dev/null | head -n 1)
    [ -z "$window" ] || break
    sleep 0.1
  done
  [ -n "$window" ] || { echo "no window appeared" >&2; kill $program; exit 1; }
  sleep 1
  wmctrl -i -c "$window"
  timeout 20 tail --pid=$program -f /dev/null || { echo "the program did not end" >&2; kill $program; exit 1; }
  wait $program' _ "$@"
code=$?
[ $code = 0 ] || echo "the program ended with $code" >&2
exit $code
