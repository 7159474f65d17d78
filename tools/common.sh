# Shared by ./run and ./test: installs missing packages, configures and builds.

say() { printf '%s\n' "$*" >&2; }

install_packages() { # kinds of lines in tools/packages.txt, such as: build test
  local wanted missing sudo=
  wanted=$(. /etc/os-release; for kind in "$@"; do sed -En "s/^$kind( ${VERSION_ID:-})?: //p" tools/packages.txt; done)
  missing=$(for package in $wanted; do
    [ "$(dpkg-query -W -f '${db:Status-Status}' "$package" 2>/dev/null)" = installed ] || printf '%s ' "$package"
  done)
  [ -n "$missing" ] || return 0
  if [ "$(id -u)" != 0 ]; then
    command -v sudo >/dev/null || { say "Missing packages, install them as root: apt-get install $missing"; exit 1; }
    sudo=sudo
  fi
  say "Installing: $missing"
  $sudo apt-get update -qq && $sudo env DEBIAN_FRONTEND=noninteractive \
    apt-get install -y -qq --no-install-recommends $missing >/dev/null ||
    { say "Could not install: $missing"; exit 1; }
}

compile() { # folder and targets
  local quiet=--quiet
  [ ! -t 1 ] || quiet=  # the first time takes minutes: whoever waits sees how far it is
  cmake --build "$@" -- $quiet || exit 1
}

build() { # preset
  [ -f "build/$1/build.ninja" ] || cmake --preset "$1" --log-level=WARNING >/dev/null || exit 1
  compile "build/$1"
}
