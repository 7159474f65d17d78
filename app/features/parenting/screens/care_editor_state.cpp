/*
 * Carries an editor through saving and deleting, and keeps what was wrong with the form. On a
 * save, check() gathers refusals or a verdict, and only a complete form reaches store(); whatever
 * store() throws becomes the verdict. Saving and deleting share one flag, which shuts out the
 * other while either runs. Complaints are kept with the input they were made about, so they vanish
 * once that changes.
 */
#include "features/parenting/screens/care_editor_state.h"

#include "core/runtime/failure.h"
#include "ui/dialogs/message_dialog_state.h"
#include "ui/fields/typed_number.h"

// The fields must be filled before this, as input() takes them down as untouched; otherwise a page
// just opened would count as dirty.
void CareEditorState::begin(std::optional<ColumnMap> stored) {
  known = std::move(stored);
  untouched = input();
}

Job<> CareEditorState::save() {
  if (saving) co_return;
  refusals.clear();
  verdict.clear();
  const bool complete = check();
  saving = complete;
  emit changed();
  if (!refusals.empty()) emit refused(refusals.front().text);
  if (!complete) co_return;
  try {
    // Until the page has gone: a second tap must not save a second record.
    saving = co_await store();
  } catch (const std::exception& failure) {
    tell(messageOf(failure, AppText::translate(saveFailure())));
    saving = false;
  }
  emit changed();
}

Job<> CareEditorState::remove() {
  if (saving) co_return;
  const bool agreed = co_await confirm([question = removeQuestion()] {
    return Question{.title = AppText::translate(question.title),
                    .text = AppText::translate(question.text),
                    .agree = AppText::translate("删除"),
                    .variant = ButtonVariant::Destructive};
  });
  // Asked again, since a save may have begun while the question was open.
  if (!agreed || saving) co_return;
  saving = true;
  verdict.clear();
  emit changed();
  try {
    co_await removeStored();
  } catch (const std::exception& failure) {
    tell(messageOf(failure, AppText::translate("删除失败，请重试")));
    saving = false;
    emit changed();
  }
}

// What has been typed anew is not wrong until it has been looked at.
QVariantMap CareEditorState::errors() const {
  QVariantMap errors;
  for (const auto& refusal : refusals)
    if (property(refusal.text) == refusal.typed)
      errors[refusal.text] = AppText::translate(refusal.reason, {AppText::translate(refusal.detail)});
  return errors;
}

// With the input kept beside it, message() hides the text after a change, and shows it again if
// the change is taken back.
void CareEditorState::tell(const QString& text) {
  verdict = text;
  judged = input();
}

// The first refusal of a text wins: for "abc" as a measure, positive() objects first, and the
// later demand to fill in a number is dropped. Only the pointers are kept, so the strings must
// outlive the editor, as literals do.
void CareEditorState::refuse(const char* text, const char* reason, const char* detail) {
  const bool known =
      std::ranges::any_of(refusals, [&](const auto& other) { return !qstrcmp(other.text, text); });
  if (!known) refusals.push_back({text, reason, detail, property(text).toString()});
}

QString CareEditorState::required(const char* text, const char* label) {
  const QString typed = property(text).toString().trimmed();
  if (typed.isEmpty()) refuse(text, QT_TR_NOOP("请填写{0}"), label);
  return typed;
}

// A blank text is not refused here; a caller that needs the number must refuse it.
std::optional<double> CareEditorState::positive(const char* text) {
  const QString typed = property(text).toString().trimmed();
  if (typed.isEmpty()) return {};
  const auto value = typedNumber(typed);
  if (value && *value > 0) return value;
  refuse(text, QT_TR_NOOP("请输入大于 0 的数值"));
  return {};
}

std::optional<int> CareEditorState::positiveWhole(const char* text) {
  const QString typed = property(text).toString().trimmed();
  if (typed.isEmpty()) return {};
  const auto value = typedNumber(typed);
  // The range is tested before the cast, which is undefined for a double that no int can hold. 3.0
  // gives 3, while 2.5 and 3000000000 are refused.
  if (value && *value > 0 && *value <= std::numeric_limits<int>::max() && *value == int(*value))
    return int(*value);
  refuse(text, QT_TR_NOOP("请输入正整数"));
  return {};
}

void CareEditorState::refuseChanged() { throw UserFailure(tr("记录已变化，请刷新后重试。")); }
