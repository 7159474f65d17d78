#include "features/mother/widgets/hospital_contact_card.h"

#include <QClipboard>
#include <QCoroProcess>
#include <QDesktopServices>
#include <QGuiApplication>
#include <QStandardPaths>
#include <QUrl>

#include "core/navigation/navigator.h"
#include "features/account_sync/screens/settings_screen_state.h"
#include "features/mother/providers/hospital_contact_provider.h"

QString HospitalContactCard::name() { return watch(hospitalContactProvider).displayName(); }
QString HospitalContactCard::phone() {
  const auto contact = watch(hospitalContactProvider);
  return contact.hasPhone() ? contact.phone : QString();
}

// Opening a link counts as done as soon as some helper process runs, so we ask first whether the desktop has
// a program for telephone links.
Job<bool> HospitalContactCard::hasDialler() {
  const QString program = QStandardPaths::findExecutable("xdg-mime");
  if (program.isEmpty()) co_return false;
  QProcess question;
  const QStringList words{"query", "default", "x-scheme-handler/tel"};
  question.start(program, words);
  co_await qCoro(question).waitForFinished(std::chrono::seconds(5));
  co_return !question.readAllStandardOutput().trimmed().isEmpty();
}

Job<> HospitalContactCard::dial() {
  const QUrl link("tel:" + read(hospitalContactProvider).normalizedPhone());
  if (!co_await hasDialler() || !QDesktopServices::openUrl(link))
    snackBars()->show(tr("无法打开拨号页，请复制号码后手动拨打"));
}

void HospitalContactCard::copy() {
  QGuiApplication::clipboard()->setText(read(hospitalContactProvider).normalizedPhone());
  snackBars()->show(tr("已复制联系电话"));
}

void HospitalContactCard::openSettings() {
  Navigator::instance().push(std::make_unique<SettingsScreenState>(SettingsScreenState::HospitalPhone));
}
