#pragma once
#include "core/navigation/screen_state.h"
#include "features/journal/widgets/journal_attachment.h"

// The photos and the video of an entry, one at a time, with the earlier versions of an edited photo.
class JournalMediaScreenState : public ScreenState {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("")
  Q_PROPERTY(int count READ count CONSTANT)
  Q_PROPERTY(int index MEMBER index NOTIFY changed)               // of the page that is seen
  Q_PROPERTY(QVariantList versions READ versions NOTIFY changed)  // of its photo; empty with a single one
  Q_PROPERTY(int version READ version NOTIFY changed)
  Q_PROPERTY(QString note READ note NOTIFY changed)

 public:
  explicit JournalMediaScreenState(const QList<JournalMedia>& media, int initialIndex = 0);

  Q_INVOKABLE void choose(int version);
  Q_INVOKABLE JournalAttachment shown(int page) const;  // in the version that was chosen for it

  int count() const { return int(pages.size()); }
  QVariantList versions() const;
  int version() const { return pages[index].chosen; }
  QString note() const;

 private:
  struct Page {
    QList<JournalMedia> versions;  // newest first
    int chosen = 0;
  };
  std::vector<Page> pages;
  int index;
};
