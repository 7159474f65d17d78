#pragma once
#include <QString>

// The folder of this process for exported and temporary files. Only the user may look into it, and it goes
// with the process.
class PrivateFolder {
 public:
  static QString path();           // made when first asked for; throws when it cannot be made
  static void removeLeftBehind();  // what ended processes could not remove; never what a running one uses
};
