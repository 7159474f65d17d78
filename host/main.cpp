// Starts the application library that lies in the folder "data" beside this program.
#include <dlfcn.h>

#include <cstdio>
#include <filesystem>

int main(int argc, char** argv) {
  const auto library = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "data" / "app.so";
  void* app = dlopen(library.c_str(), RTLD_NOW | RTLD_GLOBAL);
  auto run = app ? reinterpret_cast<int (*)(int, char**)>(dlsym(app, "tandriMain")) : nullptr;
  if (!run) {
    std::fprintf(stderr, "tandri: the application could not be loaded: %s\n", dlerror());
    return 1;
  }
  return run(argc, argv);
}
