#pragma once
#include "core/navigation/navigator.h"

// A title and what can be chosen under it. The value of the row that was tapped is the dialog's result.
struct Choices {
  struct Choice {
    QString text;
    QVariant value;
  };
  QString title;
  QString icon = {};  // before each of them
  std::vector<Choice> choices;
};

// Composed again when the language changes, so its function must capture values only.
using ComposeChoices = std::function<Choices()>;

class ChoiceDialogState : public ScreenState {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("")
  Q_PROPERTY(QString title READ title NOTIFY changed)
  Q_PROPERTY(QString icon READ icon NOTIFY changed)
  Q_PROPERTY(QStringList texts READ texts NOTIFY changed)

 public:
  explicit ChoiceDialogState(ComposeChoices choices) : choices(std::move(choices)) {}

  QString title() const { return choices().title; }
  QString icon() const { return choices().icon; }
  QStringList texts() const;
  Q_INVOKABLE void choose(int index) { close(choices().choices.at(size_t(index)).value); }

 private:
  const ComposeChoices choices;
};

// Lets the user choose one from a short list; none when the dialog is dismissed.
//   const auto baby = co_await choose<QString>([babies] {
//     return Choices{.title = tr("选择宝宝档案"), .icon = "face", .choices = babies};
//   });
template<class T>
Job<std::optional<T>> choose(ComposeChoices choices) {
  return Navigator::instance().askDialog<T>(std::make_unique<ChoiceDialogState>(std::move(choices)));
}
