#pragma once
#include "core/async/job.h"

struct FileQuestion {
  const char* title;  // both in Chinese, with a translation
  const char* kind;   // what the files are, such as "照片"
  QStringList mimeTypes;
  bool several = false;
};

// Lets the user choose files of their own, in the desktop's dialog, or in ours where it has none. None when
// the dialog is dismissed.
Job<QStringList> chooseFiles(FileQuestion question);
