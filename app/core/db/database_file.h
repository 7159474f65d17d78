#pragma once
#include "core/db/column_map.h"

// The file that holds all that the user has recorded. When it is damaged nothing happens by itself: only the
// user decides that a new one is begun.
class DatabaseFile : public QObject {
  Q_OBJECT

 public:
  static DatabaseFile& instance();
  static QString path();
  static bool isDamage(const std::exception_ptr& failure);

  // Puts a damaged file aside and gives its new path; nothing is deleted. A file that turns out to be sound
  // stays, and the path is empty.
  QString beginAnew();
  void reopen();

 signals:
  void replaced();  // everything must be read again
};
