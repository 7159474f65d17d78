#pragma once
#include <QDate>

#include "core/state/provider.h"

// A save fails, and changes nothing, when the disk does not take it.

class PostpartumStartDateNotifier : public DerivedHolder<std::optional<QDate>> {
 public:
  PostpartumStartDateNotifier();
  // The baby's birth date goes along with one that is corrected, where both were the same day, but not with
  // that of a next child, nor with one that is set anew: the calendar proposes today then.
  void save(QDate date);
  void clear();
};
extern const Provider<PostpartumStartDateNotifier> postpartumStartDateProvider;

// Whether the two visits after the birth are to be remembered.
class PostpartumVisitReminderNotifier : public DerivedHolder<bool> {
 public:
  PostpartumVisitReminderNotifier();
  void save(bool on);
};
extern const Provider<PostpartumVisitReminderNotifier> postpartumVisitReminderProvider;
