/*
 * Gives the page the stored hospital contact and lets the user dial it, copy it or go to its
 * settings. The page shows the phone as entered, while dialling and copying both take
 * normalizedPhone().
 */
#include "features/mother/widgets/hospital_contact_card.h"

#include <QClipboard>
#include <QGuiApplication>

#include "core/navigation/navigator.h"
#include "core/runtime/open_link.h"
#include "features/mother/providers/hospital_contact_provider.h"
#include "features/settings/screens/settings_screen_state.h"

QString HospitalContactCard::name() { return watch(hospitalContactProvider).displayName(); }
QString HospitalContactCard::phone() {
  const auto contact = watch(hospitalContactProvider);
  return contact.hasPhone() ? contact.phone : QString();
}

Job<> HospitalContactCard::dial() {
  // read, not watch: a tap needs the number of this moment only.
  const QUrl link("tel:" + read(hospitalContactProvider).normalizedPhone());
  if (!co_await openLink(link)) snackBars()->showAtOnce(tr("无法打开拨号页，请复制号码后手动拨打"));
}

void HospitalContactCard::copy() {
  QGuiApplication::clipboard()->setText(read(hospitalContactProvider).normalizedPhone());
  snackBars()->showAtOnce(tr("已复制联系电话"));
}

void HospitalContactCard::openSettings() {
  // HospitalPhone tells the settings screen which entry is wanted.
  Navigator::instance().push(std::make_unique<SettingsScreenState>(SettingsScreenState::HospitalPhone));
}
