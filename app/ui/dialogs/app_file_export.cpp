/*
 * Writes exports into the private folder and then leads the given paths through one save dialog
 * after another. The first dialog that ends without a result stops the loop. One message at the
 * end names the last place saved, or none is shown if nothing was.
 */
#include "ui/dialogs/app_file_export.h"

#include "core/files/private_folder.h"
#include "core/navigation/navigator.h"
#include "ui/dialogs/save_file_dialog_state.h"

QString AppFileExport::prepare(QString name, const QByteArray& content) {
  // A slash would point into another folder, so "a/b.csv" becomes "a_b.csv".
  QFile file(PrivateFolder::path() + '/' + name.replace('/', '_'));
  // Writes are buffered; flushing here brings out a failure, such as a full disk, while it can
  // still be reported.
  if (!file.open(QFile::WriteOnly) || file.write(content) != content.size() || !file.flush())
    throw std::runtime_error("could not write a file to export: " + file.errorString().toStdString());
  return file.fileName();
}

// The paths are taken by value, so the coroutine owns them while it waits for the dialogs.
static Job<> shareOneByOne(Navigator& navigator, QStringList paths) {
  QString last;
  for (qsizetype i = 0; i < paths.size(); ++i) {
    const QString place = paths.size() > 1 ? QString("%1/%2").arg(i + 1).arg(paths.size()) : QString();
    const auto saved = co_await navigator.showDialog(std::make_unique<SaveFileDialogState>(paths[i], place));
    if (!saved.isValid()) break;
    last = saved.toString();
  }
  if (!last.isEmpty()) navigator.snackBars()->showAtOnce(AppText::translate("已保存到 {0}", {last}));
}

Job<> AppFileExport::share(QStringList paths) {
  return shareOneByOne(Navigator::instance(), std::move(paths));
}
