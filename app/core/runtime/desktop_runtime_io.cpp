#include "core/runtime/desktop_runtime_io.h"

#include <SQLiteCpp/Database.h>
#include <malloc.h>
#include <sys/resource.h>

#include <QThreadPool>
#include <algorithm>
#include <clocale>
#include <stdexcept>

#include "core/files/own_folders.h"
#include "core/files/private_folder.h"

// What is in the memory, a password perhaps, comes into no file when the program crashes. A limit of 1 also
// holds where crashes are piped to a reporter, which 0 does not stop.
static void dumpNoCores() {
  rlimit cores{};
  getrlimit(RLIMIT_CORE, &cores);
  cores.rlim_cur = std::min<rlim_t>(1, cores.rlim_max);
  setrlimit(RLIMIT_CORE, &cores);
}

// Qt paints on the threads of this pool too, and the window waits for them. By itself it has one for each
// processor: on a small computer two files that are being read would take them all.
static void leaveThreadsForPainting() {
  auto& threads = *QThreadPool::globalInstance();
  threads.setMaxThreadCount(std::max(8, threads.maxThreadCount()));
}

// What pictures and videos have needed goes back to the system at once. The limit for that would rise with
// each of them, and after some videos half a gigabyte would stay with the program.
static void keepNoLargeMemory() { mallopt(M_MMAP_THRESHOLD, 1 << 20); }

void initializeDesktopRuntime() {
  dumpNoCores();
  leaveThreadsForPainting();
  keepNoLargeMemory();
  std::setlocale(LC_NUMERIC, "C");  // libmpv plays nothing with the user's, which Qt has set
  SQLite::Database(":memory:", SQLite::OPEN_READWRITE).exec("SELECT 1");
  makeDatabasesFolder();
  const QFileInfo folder(databasesFolder());
  if (!folder.isDir() || !folder.isWritable())
    throw std::runtime_error("the databases folder cannot be written");
  PrivateFolder::removeLeftBehind();
}
