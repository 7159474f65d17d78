#!/bin/sh
# Renders every drawing in app/assets to the PNG beside it. Run it after changing one:
#   apt-get install librsvg2-bin pngquant && tools/make_pictures.sh
set -eu
cd "$(dirname "$0")/../app/assets"

render() { # width, drawings
  width=$1; shift
  for svg; do
    rsvg-convert --width "$width" "$svg" | pngquant --speed 1 --strip - >"${svg%.svg}.png"
  done
}

render 960 illustrations/*.svg
render 512 brand/*.svg
