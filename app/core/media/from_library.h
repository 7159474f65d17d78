#pragma once
#include <QLibrary>

// A function of a library that is loaded with the first call and not with the program; null without it.
#define FROM_LIBRARY(library, version, name)                                                                 \
  ([] {                                                                                                      \
    static const auto found = reinterpret_cast<decltype(&name)>(QLibrary::resolve(library, version, #name)); \
    return found;                                                                                            \
  }())
