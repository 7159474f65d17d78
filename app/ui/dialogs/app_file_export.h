#pragma once
#include "core/async/job.h"

// Hands files that the program has made to the user:
//   co_await AppFileExport::share({AppFileExport::prepare("kicks.csv", table)});
class AppFileExport {
 public:
  // Writes a file into the private folder, in place of one of the same name, and gives its path.
  static QString prepare(QString name, const QByteArray& content);

  // Asks where each is to be kept, and moves it there. One that the user cancels is the last.
  static Job<> share(QStringList paths);
};
