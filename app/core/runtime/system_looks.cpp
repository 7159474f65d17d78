/*
 * Makes the shared object on the first call; later calls return the same one.
 */
#include "core/runtime/system_looks.h"

SystemLooks& SystemLooks::instance() {
  static SystemLooks looks;
  return looks;
}
