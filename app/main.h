#pragma once

// Called by the host once it has loaded this library.
extern "C" int tandriMain(int argc, char** argv);
