#pragma once
#include <QImage>
#include <QThreadPool>
#include <stop_token>

// What is to be seen of a photo.
struct PhotoView {
  QString file;
  QString sha256;  // of the file: one that was changed is not shown. Needed for a small copy
  int copyWidth = 0;
  QSize pixels;        // of the place for it
  bool whole = false;  // fits into its place; else it covers the place, and what lies beyond is cut off
  double radius = 0;   // of the corners
  int joined = 0;      // the sides without them

  bool operator==(const PhotoView&) const = default;
};

// Two at a time: each photo may need 200 MB for a moment, and a page has other work for the processor. Qt
// paints on the threads of the global pool, which the window waits for.
QThreadPool* photoThreads();

// Both take time: for these threads. Without a picture the file cannot be shown.
//
// A photo of our own takes a fifth of a second to read. So a small copy is kept in the user's cache, together
// with the state of the file that it was made from.
QImage readPhoto(const PhotoView& view, const std::stop_token& unwanted = {});
QImage fitPhoto(const QImage& photo, const PhotoView& view);

void removeCopy(const QString& sha256, int copyWidth);  // of a photo that is to leave no trace

// Small copies made more than three months ago; whoever looks at such a photo again gets a new one.
void removeOldCopies();
