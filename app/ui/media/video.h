#pragma once
#include <QQuickItem>
#include <QTimer>

#include "core/async/job.h"
#include "ui/media/video_frames.h"

// Plays one local file, from when it is asked to until it is no longer seen, or the user leaves the program.
// Times are seconds. VideoView has the buttons.
class Video : public QQuickItem {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(QString file MEMBER file NOTIFY fileChanged)
  Q_PROPERTY(Status status READ status NOTIFY changed)
  Q_PROPERTY(bool playing READ isPlaying WRITE setPlaying NOTIFY changed)
  Q_PROPERTY(bool ended MEMBER ended NOTIFY changed)  // it begins anew when it is played
  Q_PROPERTY(bool muted READ isMuted WRITE setMuted NOTIFY changed)
  Q_PROPERTY(double position READ positionNow WRITE seek NOTIFY changed)
  Q_PROPERTY(double duration MEMBER duration NOTIFY changed)
  Q_PROPERTY(double ratio READ ratio NOTIFY changed)  // of width to height

 public:
  enum Status { Loading, Ready, Failed };
  Q_ENUM(Status)

  explicit Video(QQuickItem* parent = nullptr);
  ~Video() override;

  Status status() const { return failed ? Failed : drawn ? Ready : Loading; }
  bool isPlaying() const { return playing; }
  void setPlaying(bool on);  // from the start again, once it has ended
  bool isMuted() const { return muted; }
  void setMuted(bool on);
  double positionNow() const { return position; }
  void seek(double seconds);
  double ratio() const;

 signals:
  void fileChanged();
  void changed();

 protected:
  QSGNode* updatePaintNode(QSGNode* old, UpdatePaintNodeData*) override;
  void geometryChange(const QRectF& now, const QRectF& before) override;
  void itemChange(ItemChange change, const ItemChangeData& data) override;

 private:
  Job<> open();
  void readEvents();
  void readProperty(const mpv_event_property& property);
  void updatePlace();
  void show();
  void fail();

  QString file;
  VideoFrames* frames = nullptr;
  QTimer patience;
  bool drawn = false, failed = false, playing = false, ended = false, seeking = false, muted = false;
  double position = 0, duration = 0;
  QSize stored;  // before it is turned
  int turn = 0;
};
