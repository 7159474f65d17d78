#include "core/runtime/open_link.h"

#include <QCoroProcess>
#include <QDesktopServices>
#include <QStandardPaths>

// Opening a link counts as done as soon as some helper process runs, so the desktop is asked first whether it
// has a program.
static QCoro::Task<bool> hasProgram(QString scheme) {
  const QString program = QStandardPaths::findExecutable("xdg-mime");
  if (program.isEmpty()) co_return false;
  QProcess question;
  const QStringList words{"query", "default", "x-scheme-handler/" + scheme};
  question.start(program, words);
  co_await qCoro(question).waitForFinished(std::chrono::seconds(5));
  co_return !question.readAllStandardOutput().trimmed().isEmpty();
}

QCoro::Task<bool> openLink(QUrl link) {
  co_return co_await hasProgram(link.scheme()) && QDesktopServices::openUrl(link);
}
