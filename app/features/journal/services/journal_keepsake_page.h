#pragma once
#include <QCoroTask>
#include <stop_token>

#include "core/async/progress.h"
#include "features/journal/models/journal_keepsake.h"
#include "features/journal/services/journal_media_store.h"

// A month of the journal as one HTML file with its photos in it, to be opened in a browser and printed.
class JournalKeepsakePage {
 public:
  // Of a photo: browsers fail to print ten that are longer, or hundreds that are heavier.
  static constexpr int longestSide = 2000, mostBytes = 1 << 20;

  // Works beside the UI thread and gives the path of the file. A photo that cannot be read is left out. A
  // failure leaves no file behind, nor does a cancelled page, which fails too.
  static QCoro::Task<QString> write(const JournalKeepsake& keepsake, const JournalMediaStore& store,
                                    std::stop_token cancelled = {}, Progress progress = {});
};
