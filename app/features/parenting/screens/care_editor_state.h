#pragma once
#include "core/db/column_map.h"
#include "core/navigation/screen_state.h"

// What the editors of the baby's records share: texts that are checked when the user saves, and how a save or
// a deletion ends. The first text that is refused comes into view with the cursor.
class CareEditorState : public ScreenState {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("")
  Q_PROPERTY(bool editing READ editing CONSTANT)  // else it is a new one
  Q_PROPERTY(QString name MEMBER name NOTIFY changed)
  Q_PROPERTY(QString number MEMBER number NOTIFY changed)
  Q_PROPERTY(QString minutes MEMBER minutes NOTIFY changed)
  Q_PROPERTY(QString unit MEMBER unit NOTIFY changed)
  Q_PROPERTY(QString note MEMBER note NOTIFY changed)
  Q_PROPERTY(QVariantMap errors READ errors NOTIFY changed)  // by the name of the text
  Q_PROPERTY(QString message READ message NOTIFY changed)
  Q_PROPERTY(bool dirty READ dirty NOTIFY changed)
  Q_PROPERTY(bool saving MEMBER saving NOTIFY changed)

 public:
  bool editing() const { return known.has_value(); }
  QVariantMap errors() const;
  QString message() const { return input() == judged ? verdict : QString(); }
  bool dirty() const { return input() != untouched; }

  Q_INVOKABLE Job<> save();
  Q_INVOKABLE Job<> remove();  // asks first

 signals:
  void refused(const QString& text);

 protected:
  // To be called when all is filled in; with what is stored of it, unless it is new.
  void begin(std::optional<ColumnMap> stored);

  virtual QVariantList choices() const = 0;  // all that can be changed besides the texts
  virtual bool check() = 0;                  // reads the form; false when something in it must be mended
  virtual Job<bool> store() = 0;             // what was read; true when that was all, and the page has closed
  virtual Job<> removeStored() = 0;
  struct RemoveQuestion {
    const char *title, *text;
  };
  virtual RemoveQuestion removeQuestion() const = 0;
  virtual const char* saveFailure() const { return QT_TR_NOOP("保存失败，请稍后重试"); }

  // They read a text, and note what is wrong with it. In the order in which the fields stand.
  QString required(const char* text, const char* label);
  std::optional<double> positive(const char* text);  // none when it is blank
  std::optional<int> positiveWhole(const char* text);
  void refuse(const char* text, const char* reason, const char* detail = "");
  bool accepted() const { return refusals.empty(); }
  void tell(const QString& text);  // what is wrong with the whole, until something in it is changed

  // A record that has changed while the page was open fails once, for the user to look at it: what he has
  // left as it was shows the change. The editors are one of the record as it was, and one as it is now.
  template<class Editor>
  void checkUnchanged(const Editor& before, const Editor& now, auto... own);

  QString name, number, minutes, unit, note;

 private:
  struct Refusal {
    const char *text, *reason, *detail;
    QString typed;
  };
  QVariantList input() const { return QVariantList{name, number, minutes, unit, note} + choices(); }
  [[noreturn]] static void refuseChanged();

  std::vector<Refusal> refusals;
  QString verdict;
  QVariantList judged, untouched;
  std::optional<ColumnMap> known;  // as it was stored when the user last heard of it
  bool saving = false;
};

template<class T>
void followChange(T& mine, const T& before, const T& now) {
  if (mine == before) mine = now;
}
template<class T, size_t n>  // each by itself
void followChange(std::array<T, n>& mine, const std::array<T, n>& before, const std::array<T, n>& now) {
  for (size_t i = 0; i < n; ++i) followChange(mine[i], before[i], now[i]);
}

template<class Editor>
void CareEditorState::checkUnchanged(const Editor& before, const Editor& now, auto... own) {
  if (now.known == known) return;
  auto& mine = static_cast<Editor&>(*this);
  const auto follow = [&](auto part) { followChange(mine.*part, before.*part, now.*part); };
  for (const auto text : {&Editor::name, &Editor::minutes, &Editor::note}) follow(text);
  // Of two doses one is kept: the number of one with the unit of the other would be a third.
  if (number == before.number && unit == before.unit) number = now.number, unit = now.unit;
  (follow(own), ...);
  known = now.known;
  untouched = now.untouched;
  refuseChanged();
}
