/*
 * Shows the stored settings of the family and writes each change back as it is made. Typed names
 * and the phone number are held in optionals until a save succeeds; the getters prefer them to
 * what is stored. Saves run through saveSettings(), which reports whether they worked, and
 * changed() then has the page read everything anew. Dates come from the calendars of the family,
 * and a choice of nothing leaves them as they are.
 */
#include "features/settings/screens/settings_screen_state.h"

#include "core/navigation/navigator.h"
#include "core/runtime/app_lifecycle.h"
#include "core/time/today.h"
#include "features/knowledge/providers/knowledge_providers.h"
#include "features/mother/providers/hospital_contact_provider.h"
#include "features/mother/screens/postpartum_screen_state.h"
#include "features/parenting/models/parenting_texts.h"
#include "features/parenting/providers/parenting_data_provider.h"
#include "features/parenting/screens/supplement_plan_editor_state.h"
#include "features/profile/providers/app_navigation_provider.h"
#include "features/profile/providers/baby_birth_date_provider.h"
#include "features/profile/providers/baby_profile_provider.h"
#include "features/profile/providers/due_date_provider.h"
#include "features/profile/providers/postpartum_provider.h"
#include "features/profile/widgets/family_dates.h"
#include "features/settings/services/save_settings.h"

SettingsScreenState::SettingsScreenState(Entry entry) : opensAtPhone(entry == HospitalPhone) {
  // Gives texts whose save failed another try when the user leaves the app.
  connect(&AppLifecycle::instance(), &AppLifecycle::left, this, &SettingsScreenState::saveTexts);
  retry();
}

void SettingsScreenState::retry() {
  unreadable = !reloadSettings();
  emit changed();
}

bool SettingsScreenState::parenting() { return watch(careStageProvider).valueOr({}) == CareStage::parenting; }

QString SettingsScreenState::subtitle() {
  const QDate today = watch(todayProvider);
  // weeks() cannot be empty here: a due date is known, and outside parenting it does not treat the
  // baby as born.
  if (!parenting()) return watch(dueDateProvider) ? weeks() : tr("填写预产期后，会显示当前孕周。");
  const auto birth = watch(babyBirthDateProvider);
  return birth ? babyAgeLabel(birth, today) : tr("填写出生日期后，会按月龄整理记录。");
}

// --- The profile and the hospital

QString SettingsScreenState::name() { return typedName.value_or(watch(babyProfileProvider).name); }
QString SettingsScreenState::gender() { return storedText(watch(babyProfileProvider).gender); }
QString SettingsScreenState::hospitalName() {
  return typedHospital.value_or(watch(hospitalContactProvider).name);
}
QString SettingsScreenState::hospitalPhone() {
  return typedPhone.value_or(watch(hospitalContactProvider).phone);
}

// The text is kept before the save, which takes it from there and drops it only on success.
void SettingsScreenState::setName(const QString& text) {
  typedName = text;
  saveProfile();
}
void SettingsScreenState::setGender(const QString& gender) {
  saveProfile(fromStoredOrDefault<BabyGender>(gender));
}
void SettingsScreenState::setHospitalName(const QString& text) {
  typedHospital = text;
  saveHospital();
}
void SettingsScreenState::setHospitalPhone(const QString& text) {
  typedPhone = text;
  saveHospital();
}

void SettingsScreenState::saveProfile(std::optional<BabyGender> gender) {
  const bool saved = saveSettings(snackBars(), [&] {
    const BabyProfile stored = read(babyProfileProvider);
    // Name and gender are saved as one record, so whichever did not change is taken from the
    // store. Choosing a gender also writes a name whose save failed before.
    holderOf(babyProfileProvider).save({typedName.value_or(stored.name), gender.value_or(stored.gender)});
  });
  // After a failure the text stays: the field goes on showing it, and saveTexts() can try again.
  if (saved) typedName.reset();
  emit changed();
}

void SettingsScreenState::saveHospital() {
  const bool saved = saveSettings(snackBars(), [&] {
    const HospitalContact stored = read(hospitalContactProvider);
    // Both fields go together here too; saving only the typed one would wipe out the other.
    holderOf(hospitalContactProvider)
        .save({typedHospital.value_or(stored.name), typedPhone.value_or(stored.phone)});
  });
  if (saved) {
    typedHospital.reset();
    typedPhone.reset();
  }
  emit changed();
}

void SettingsScreenState::saveTexts() {
  // The two are tried separately, so a name that cannot be saved does not hold back the hospital.
  if (typedName) saveProfile();
  if (typedHospital || typedPhone) saveHospital();
}

// --- The dates

static QString dateText(const std::optional<QDate>& date) {
  return date ? date->toString("yyyy/MM/dd") : QString();
}

QString SettingsScreenState::dueDate() { return dateText(watch(dueDateProvider)); }
QString SettingsScreenState::birthDate() { return dateText(watch(babyBirthDateProvider)); }

QString SettingsScreenState::weeks() {
  // The value is not needed. Watching the day is what renews the text at a change of date, as
  // Instant::now() announces nothing.
  watch(todayProvider);
  const auto due = watch(dueDateProvider);
  // Once the baby is born, the week of pregnancy has no meaning, though the due date is kept.
  const bool born = parenting() && watch(babyBirthDateProvider);
  if (!due || born) return {};
  const qint64 days = (Instant(*due) - Instant::now()) / std::chrono::days(1);
  // Counts back from a term of 280 days. With 99 whole days left, 181 / 7 gives week 25. A due
  // date 300 days ahead would give -2 and is held at 0; one 30 days past would give 44 and is held
  // at 42.
  return AppText::translate("当前约孕 {0} 周", {std::clamp<qint64>((280 - days) / 7, 0, 42)});
}

Job<> SettingsScreenState::pickDueDate() {
  // Outside parenting a birth date left in the store must not shape the calendar.
  const auto birth = parenting() ? read(babyBirthDateProvider) : std::nullopt;
  // The colons are needed: without them the name would mean this method, not the free function.
  const auto picked = co_await ::pickDueDate(read(dueDateProvider), birth);
  if (picked) reminders->save([picked](PregnancySettings& settings) { settings.dueDate = picked; });
}

Job<> SettingsScreenState::pickBirthDate() {
  const auto picked = co_await ::pickBirthDate(read(babyBirthDateProvider));
  if (picked) saveBirthDate(picked, QT_TR_NOOP("出生日期保存失败，请重试"));
}

void SettingsScreenState::clearBirthDate() {
  const auto before = read(babyBirthDateProvider);
  saveBirthDate({}, QT_TR_NOOP("清除失败，请重试"));
  // saveBirthDate() returns nothing, so reading the date again shows how it went: if one is still
  // there, the save failed and has been reported. If there was none before, there is nothing to
  // undo.
  if (!before || read(babyBirthDateProvider)) return;
  auto* const messages = snackBars();
  // The action holds the message bar and the old date but not this page, so undoing does not
  // depend on the page.
  messages->showWithPill(tr("已清除宝宝出生日期"), tr("撤销"), [messages, before] {
    saveSettings(messages, [&] { holderOf(babyBirthDateProvider).save(before); });
  });
}

void SettingsScreenState::saveBirthDate(std::optional<QDate> date, const char* failure) {
  saveSettings(snackBars(), [&] { holderOf(babyBirthDateProvider).save(date); }, failure);
  // Sent after a failure too, so that the page shows the stored date again.
  emit changed();
}

bool SettingsScreenState::offersCorrectedAge() {
  const auto due = watch(dueDateProvider), birth = watch(babyBirthDateProvider);
  // Offered when the baby came before the due date, for instance born on 10 May and due on 1 June.
  // While it is on, it stays on offer whatever the dates say, or nobody could switch it off.
  return correctedAge() || (due && birth && due > birth);
}
bool SettingsScreenState::correctedAge() { return watch(correctedAgeEnabledProvider); }
void SettingsScreenState::setCorrectedAge(bool on) {
  saveSettings(snackBars(), [on] { holderOf(correctedAgeEnabledProvider).setEnabled(on); });
  emit changed();
}

// --- After the birth

QString SettingsScreenState::followUps() {
  // Without a start date no visit can be worked out, so this comes before the reminder setting.
  if (!watch(postpartumStartDateProvider)) return tr("未设置分娩日期");
  return watch(postpartumVisitReminderProvider) ? tr("已开启系统随访提醒") : tr("仅在页面内显示节点");
}
void SettingsScreenState::openRecovery() {
  Navigator::instance().push(std::make_unique<PostpartumScreenState>());
}

QString SettingsScreenState::plans() {
  // Data still loading counts as no plans, which gives the general text.
  const auto data = watch(recentParentingDataProvider).valueOr({});
  const auto reminded = std::ranges::count_if(data.plans, [](const auto& plan) { return plan->reminder; });
  return reminded == 0 ? tr("管理每日补充方案与定时提醒")
                       : AppText::translate("{0} 项计划已开启每日提醒", {qint64(reminded)});
}
void SettingsScreenState::addPlan() { openSupplementPlanEditor(); }
