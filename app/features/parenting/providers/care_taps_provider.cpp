#include "features/parenting/providers/care_taps_provider.h"

#include "core/runtime/failure.h"
#include "features/parenting/models/parenting_texts.h"
#include "features/parenting/providers/parenting_data_provider.h"
#include "features/parenting/widgets/parenting_quick_sheets.h"

CareTaps::CareTaps() {
  connect(&pause, &Timer::timeout, this, [this] { publish(false); });
}

bool CareTaps::tap(QPointer<SnackBars> messages, const std::function<void()>& change) {
  if (current) return false;
  pause.once(std::chrono::milliseconds(500));
  publish(true);
  try {
    change();
    return true;
  } catch (const std::exception& failure) {
    if (messages) messages->showAtOnce(messageOf(failure, AppText::translate("保存失败，请稍后重试")));
    return false;
  }
}

void CareTaps::toggleSleep(QPointer<SnackBars> messages) {
  const auto data = read(parentingDataProvider).value;
  if (!data) return;
  tap(messages, [&] {
    const Instant now = Instant::now();
    if (const auto asleep = data->activeSleep()) {
      saveSleep(*asleep, now);
      showUndoCareSnackBar(
          messages, AppText::translate("已记录醒来 · 睡了 {0}", {durationLabel(now - asleep->startTime)}),
          [asleep] { saveSleep(*asleep, std::nullopt); });
    } else {
      saveSleep({.startTime = now}, std::nullopt);
    }
  });
}

void CareTaps::repeatLastFeeding(QPointer<SnackBars> messages) {
  const auto data = read(parentingDataProvider).value;
  if (!data || data->feedings.isEmpty()) return;
  tap(messages, [&] {
    BabyFeedingRecord again = *data->feedings.first();
    again.id.reset();
    again.note.reset();
    again.feedTime = again.createdAt = Instant::now();
    holderOf(parentingDataProvider).save(ParentingKind::feeding, again.toMap());
  });
}

const Provider<CareTaps> careTapsProvider;
