#pragma once
#include "features/cloud_media/widgets/cloud_entry_media.h"

// The photos and the video of an entry in the cloud, one at a time, as whoever opened the page knows them.
class CloudMediaScreenState : public ScreenState {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("")
  Q_PROPERTY(CloudEntryMedia* media READ entryMedia CONSTANT)
  Q_PROPERTY(int index MEMBER index NOTIFY changed)  // of the one that is seen, from 0
  Q_PROPERTY(QString note READ note NOTIFY changed)

 public:
  CloudMediaScreenState(const QString& scope, const CloudJournal& entry,
                        std::vector<CloudAttachment> attachments, int index, bool owned = false)
      : media(scope, entry, std::move(attachments), owned), index(index) {}

  CloudEntryMedia* entryMedia() { return &media; }
  QString note() const;

 private:
  CloudEntryMedia media;
  int index;
};
