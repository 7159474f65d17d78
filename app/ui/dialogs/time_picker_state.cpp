/*
 * Asks for a time of day in a dialog and writes times in 12 or 24 hour form. The constructor fills
 * the fields with text from a QTime, and submit() checks that text and closes with a QTime made
 * from it; while a field fails its check, the dialog stays open and shows the range.
 */
#include "ui/dialogs/time_picker_state.h"

#include <QLocale>

#include "core/navigation/navigator.h"

Job<std::optional<QTime>> showTandriTimePicker(QTime initialTime) {
  return Navigator::instance().askDialog<QTime>(std::make_unique<TimePickerState>(initialTime));
}

bool systemUses24Hours() {
  const QString format = QLocale::system().timeFormat(QLocale::ShortFormat);
  return format.contains('H') || !format.contains(QRegularExpression("[aAbB]"));
}

QString timeText(QTime time, bool uses24Hours) {
  if (uses24Hours) return time.toString("HH:mm");
  // Hours 0 to 23 become 1 to 12: 0 gives 11 % 12 + 1 = 12, and 13 gives 24 % 12 + 1 = 1.
  const QString clock = QString::number((time.hour() + 11) % 12 + 1) + time.toString(":mm");
  return time.hour() < 12 ? AppText::translate("上午{0}", {clock}) : AppText::translate("下午{0}", {clock});
}

static QString twoDigits(int number) { return QString("%1").arg(number, 2, 10, QChar('0')); }

TimePickerState::TimePickerState(QTime initial, bool use24)
    : uses24Hours(use24),
      hour(twoDigits(use24 ? initial.hour() : (initial.hour() + 11) % 12 + 1)),
      minute(twoDigits(initial.minute())),
      afternoon(initial.hour() >= 12) {}

// The range that was missed, or nothing.
static QString missed(const QString& text, int from, int to) {
  bool readable;
  const int number = text.toInt(&readable);
  return readable && number >= from && number <= to ? QString() : QString("%1–%2").arg(from).arg(to);
}

void TimePickerState::submit() {
  hourError = uses24Hours ? missed(hour, 0, 23) : missed(hour, 1, 12);
  minuteError = missed(minute, 0, 59);
  emit changed();
  if (!hourError.isEmpty() || !minuteError.isEmpty()) return;
  const int entered = hour.toInt();
  // 12 counts as 0 here, so 12 in the morning gives 0 and in the afternoon 12.
  close(QTime(uses24Hours ? entered : entered % 12 + (afternoon ? 12 : 0), minute.toInt()));
}
