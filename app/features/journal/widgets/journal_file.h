#pragma once
#include "core/navigation/screen_state.h"
#include "features/journal/widgets/journal_attachment.h"

// The file of an attachment, for a view that needs it whole: it is there once it has been found to be as it
// was recorded.
class JournalFile : public ViewState {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(JournalAttachment media MEMBER media NOTIFY mediaChanged)
  Q_PROPERTY(QString path MEMBER path NOTIFY changed)
  Q_PROPERTY(bool missing MEMBER missing NOTIFY changed)

 public:
  explicit JournalFile(QObject* parent = nullptr);

 signals:
  void mediaChanged();

 private:
  Job<> verify(JournalAttachment wanted);

  JournalAttachment media;
  QString path;
  bool missing = false;
};
