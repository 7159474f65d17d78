#pragma once
#include "features/cloud_media/services/cloud_media_showing.h"
#include "features/cloud_media/widgets/cloud_entry_media.h"

// One photo or video of an entry, for the view that shows it. While that is seen, its file is there; a photo
// comes by itself, a whole video when the user asks for it.
class CloudPrivateMedia : public ViewState {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(CloudEntryMedia* of MEMBER of NOTIFY asked)
  Q_PROPERTY(int place MEMBER place NOTIFY asked)       // among those of the entry, from 0
  Q_PROPERTY(bool preview MEMBER preview NOTIFY asked)  // only a small picture, of a video too
  Q_PROPERTY(bool seen MEMBER seen NOTIFY asked)
  Q_PROPERTY(CloudPrivateMedia::Status status READ status NOTIFY changed)
  Q_PROPERTY(bool isVideo READ isVideo NOTIFY changed)
  Q_PROPERTY(QString file READ file NOTIFY changed)
  Q_PROPERTY(double received READ received NOTIFY changed)  // the part of it, from 0 to 1
  Q_PROPERTY(QString details READ details NOTIFY changed)   // of what is offered or loading
  Q_PROPERTY(QString error READ errorText NOTIFY changed)

 public:
  enum Status { Loading, Locked, Offered, Ready, Failed };
  Q_ENUM(Status)

  CloudPrivateMedia();

  Status status() const;
  bool isVideo() const;
  QString file() const { return showing ? showing->path() : QString(); }
  double received() const { return showing ? showing->received() : 0; }
  QString details() const;
  QString errorText() const;

  Q_INVOKABLE void load();
  Q_INVOKABLE void cancel() { fail(CloudFailure("media_cancelled")); }
  Q_INVOKABLE void giveUp();  // the file cannot be shown

 signals:
  void asked();

 private:
  void workOut() override { follow(); }
  void follow();
  void end();
  void fail(CloudFailure why);
  const CloudAttachment* wanted() const;
  const CloudMediaVariant& variant() const { return wanted()->variants[preview ? 1 : 0]; }

  QPointer<CloudEntryMedia> of;
  int place = 0;
  bool preview = false, seen = false;

  QString mediaId;  // which the error is about
  std::unique_ptr<CloudMediaShowing> showing;
  std::optional<CloudFailure> error;
  RetryTimer retry;  // of what comes by itself
};
