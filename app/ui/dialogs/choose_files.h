#pragma once
#include "core/async/job.h"

struct FileQuestion {
  QString title;
  QString kind;  // what the files are, such as "照片"
  QStringList mimeTypes;
  bool several = false;
};

// Lets the user choose files of their own, in the desktop's dialog, or in ours where it has none. None when
// the dialog is dismissed.
Job<QStringList> chooseFiles(FileQuestion question);
