#!/bin/sh
# Renders every drawing in app/assets to the PNG beside it, and the brand mark to the icons of the program. Run it
# after changing one:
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

icons=../../host/icons
mkdir -p $icons
sed 's|<path d="M0 0h64v64H0z"|<rect width="64" height="64" rx="14"|' brand/tandri_mark.svg >$icons/tandri.svg
for size in 16 24 32 48 64 128 256; do
  rsvg-convert --width $size $icons/tandri.svg >$icons/$size.png
done
