/*
 * Asks the desktop portal over D-Bus to show its file dialog. The constructor works out the path
 * of the request, listens there for the response and then sends the call without waiting. The job
 * ends in one of two ways: with no value if the portal can't be reached or refuses the call, or
 * with a list, perhaps empty, once the dialog has ended. As long as request is set the dialog
 * counts as open, and the destructor asks the portal to close it.
 */
#include "ui/dialogs/desktop_file_choice.h"

#include <QDBusArgument>
#include <QDBusConnection>
#include <QDBusMessage>
#include <QDBusMetaType>
#include <QDBusPendingCallWatcher>
#include <QRandomGenerator>
#include <QUrl>

#include "core/l10n/app_text.h"

// The portal's type a(sa(us)): filters with a name, each a list of kinds and texts.
struct FilePattern {
  // The numbers go over the bus as they are: glob is 0 and mimeType 1.
  enum Kind : uint { glob, mimeType };
  uint kind;
  QString text;
};
struct FileFilter {
  QString name;
  QList<FilePattern> patterns;
};
Q_DECLARE_METATYPE(FilePattern)
Q_DECLARE_METATYPE(FileFilter)

static QDBusArgument& operator<<(QDBusArgument& to, const FilePattern& pattern) {
  // The order of the fields is the wire format, here (us); swapping them would change the
  // signature that the portal receives.
  to.beginStructure();
  to << pattern.kind << pattern.text;
  to.endStructure();
  return to;
}
// Nothing here reads a filter back, but qDBusRegisterMetaType needs the operators for both
// directions.
static const QDBusArgument& operator>>(const QDBusArgument& from, FilePattern& pattern) {
  from.beginStructure();
  from >> pattern.kind >> pattern.text;
  from.endStructure();
  return from;
}
static QDBusArgument& operator<<(QDBusArgument& to, const FileFilter& filter) {
  to.beginStructure();
  to << filter.name << filter.patterns;
  to.endStructure();
  return to;
}
static const QDBusArgument& operator>>(const QDBusArgument& from, FileFilter& filter) {
  from.beginStructure();
  from >> filter.name >> filter.patterns;
  from.endStructure();
  return from;
}

static constexpr auto service = "org.freedesktop.portal.Desktop";
static constexpr auto requestInterface = "org.freedesktop.portal.Request";

DesktopFileChoice::DesktopFileChoice(const FileQuestion& question) {
  // Has to happen before the filters are put into a message, since QtDBus can't marshal a type
  // that it doesn't know; the lists count as types of their own.
  qDBusRegisterMetaType<FilePattern>();
  qDBusRegisterMetaType<QList<FilePattern>>();
  qDBusRegisterMetaType<FileFilter>();
  qDBusRegisterMetaType<QList<FileFilter>>();

  auto bus = QDBusConnection::sessionBus();
  if (!bus.isConnected()) {  // it would never answer
    answered.complete({});
    return;
  }
  const QString token = "tandri" + QString::number(QRandomGenerator::global()->generate());
  // The portal forms the request's path from the caller's bus name and the token, so it is known
  // before the call: ":1.42" becomes "1_42".
  const QString sender = bus.baseService().mid(1).replace('.', '_');
  request = "/org/freedesktop/portal/desktop/request/" + sender + "/" + token;
  // The answer can come before the call returns: listen first.
  bus.connect(service, request, requestInterface, "Response", this, SLOT(respond(uint, QVariantMap)));

  FileFilter filter{AppText::translate(question.kind), {}};
  for (const auto& type : question.mimeTypes) filter.patterns += {FilePattern::mimeType, type};
  auto call = QDBusMessage::createMethodCall(service, "/org/freedesktop/portal/desktop",
                                             "org.freedesktop.portal.FileChooser", "OpenFile");
  call << QString(window) << AppText::translate(question.title)
       << QVariantMap{{"handle_token", token},
                      {"multiple", question.several},
                      {"modal", true},
                      {"filters", QVariant::fromValue(QList<FileFilter>{filter})}};
  // The watcher is a child of this object and goes with it, so a late reply can't reach a
  // destroyed dialog.
  auto* sent = new QDBusPendingCallWatcher(bus.asyncCall(call), this);
  connect(sent, &QDBusPendingCallWatcher::finished, this, [this, sent] {
    // A call that succeeds only means that the dialog was started; the choice arrives through
    // respond.
    if (!sent->isError()) return;
    request.clear();
    answered.complete({});
  });
}

// Connected through the text of its signature, so a changed name or parameter would show only at
// run time.
void DesktopFileChoice::respond(uint result, const QVariantMap& answer) {
  QStringList paths;
  if (result == 0)
    for (const auto& uri : answer["uris"].toStringList()) paths += QUrl(uri).toLocalFile();
  // toLocalFile gives an empty string for an address that is not a local file.
  paths.removeAll(QString());
  // Cleared before the job completes, as whoever waits for it may then destroy this object, and
  // the destructor would ask to close a dialog that has already ended.
  request.clear();
  answered.complete(paths);
}

DesktopFileChoice::~DesktopFileChoice() {
  if (request.isEmpty()) return;
  QDBusConnection::sessionBus().send(
      QDBusMessage::createMethodCall(service, request, requestInterface, "Close"));
}
