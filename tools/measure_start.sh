#!/usr/bin/env bash
# Compares the start of the program with that of an empty Qt Quick window: the time until the first frame and the
# memory after it, each the best of ten. The program should not need more than twice the time.
set -eu
cd "$(dirname "$0")/.."
if [ $# = 0 ]; then
  ./run --build
  exec xvfb-run -a -s "-screen 0 1280x900x24" "$PWD/tools/measure_start.sh" on-this-display
fi
home=$(mktemp -d)
trap 'kill $(jobs -p); wait; rm -rf "$home"' EXIT
export XDG_DATA_HOME=$home XDG_CACHE_HOME=$home XDG_CONFIG_HOME=$home XDG_RUNTIME_DIR=$home QT_QPA_PLATFORM=xcb
export DBUS_SESSION_BUS_ADDRESS=unix:path=/dev/null # else one is started that nobody ends
export QT_LOGGING_RULES="qt.scenegraph.time.renderloop=true" # says when a frame was painted

clang++-19 -std=c++20 -O2 -fPIC -x c++ - -o "$home/empty" $(pkg-config --cflags --libs Qt6Quick) <<'EOF'
#include <QGuiApplication>
#include <QQuickView>
int main(int argc, char** argv) {
  QGuiApplication application(argc, argv);
  QQuickView view;
  view.resize(1100, 780);
  view.show();
  return application.exec();
}
EOF

measure() {
  local best=999999 memory start time program
  for _ in {1..10}; do
    start=${EPOCHREALTIME/./}
    coproc "$@" 2>&1 >/dev/null
    program=$COPROC_PID
    while read -r line && [[ $line != *renderloop* ]]; do :; done <&"${COPROC[0]}"
    time=$(((${EPOCHREALTIME/./} - start) / 1000))
    [ "$time" -ge "$best" ] || best=$time
    sleep 0.5
    memory=$(awk '/^Rss/ { print int($2 / 1024) }' "/proc/$program/smaps_rollup")
    kill "$program"
    wait "$program" 2>/dev/null || true
  done
  printf '%-24s %5d ms %5d MB\n' "$(basename "$1")" "$best" "$memory"
}
openbox 2>/dev/null &
measure "$home/empty"
measure build/release/tandri
