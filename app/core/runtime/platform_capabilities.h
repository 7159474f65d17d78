#pragma once
#include "core/l10n/app_text.h"
#include "core/runtime/scheduled_notifications.h"

// What the platform cannot do for us, and what the user is told in its place.
class PlatformCapabilities : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_SINGLETON
  Q_PROPERTY(bool scheduledReminders READ scheduledReminders CONSTANT)
  Q_PROPERTY(bool cloudMediaUpload MEMBER cloudMediaUpload CONSTANT)
  Q_PROPERTY(QString reminderUnavailable READ reminderUnavailable NOTIFY languageChanged)
  Q_PROPERTY(QString mediaUploadUnavailable READ mediaUploadUnavailable NOTIFY languageChanged)

 public:
  PlatformCapabilities() {
    connect(&AppText::instance(), &AppText::languageChanged, this, &PlatformCapabilities::languageChanged);
  }

  static bool scheduledReminders() { return ScheduledNotifications::ofPlatform(); }
  static constexpr bool cloudMediaUpload = false;

  static QString reminderUnavailable() { return tr("此平台暂不支持定时通知，计划仍可保存和查看。"); }
  static QString mediaUploadUnavailable() {
    return tr("桌面预览版暂不支持上传照片和视频。请在手机上传，随后可在这里同步查看。");
  }
  // What is said of photos in the cloud, and what becomes of them here.
  Q_INVOKABLE static QString withMediaNotice(const QString& text) {
    return cloudMediaUpload ? text : text + "\n" + mediaUploadUnavailable();
  }

 signals:
  void languageChanged();
};
