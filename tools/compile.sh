#!/usr/bin/env bash
# Runs the compiler through ccache. Every path is named from the build folder, so that a file is known again in
# another checkout. A precompiled header holds its own place: each checkout makes it, and ccache goes by the sum
# of what went into it.
root=${PWD%/build/*}
args=("${@//"$root"/../..}")
export CCACHE_SLOPPINESS=pch_defines,time_macros,locale CCACHE_BASEDIR=$root CCACHE_NOHASHDIR=1 CCACHE_PCH_EXTSUM=1
[[ " $* " == *" -emit-pch "* ]] || exec ccache "${args[@]}"
header=${args[-1]%.cxx}
"${args[@]}" && tr -d '\\' <"$header.pch.d" | sed 's/.*: //' | xargs cat | sha1sum >"$header.pch.sum"
