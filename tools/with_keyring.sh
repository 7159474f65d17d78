#!/usr/bin/env bash
# Runs a command on a session bus of its own, with an open keyring that lies in XDG_DATA_HOME: what is only tried
# must not touch the user's own keyring, and needs none.
set -u
[ "${1:-}" = --inside ] || exec dbus-run-session -- "$0" --inside "$@"
shift
printf trying |
  gnome-keyring-daemon --unlock --components=secrets --control-directory="$XDG_DATA_HOME/keyring" >/dev/null || exit 1
until dbus-send --session --print-reply --dest=org.freedesktop.DBus / org.freedesktop.DBus.NameHasOwner \
  string:org.freedesktop.secrets | grep -q true; do sleep 0.1; done # whoever asks earlier starts another one
exec "$@"
