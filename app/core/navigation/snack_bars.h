#pragma once
#include <QObject>
#include <QQmlEngine>
#include <QTimer>
#include <deque>
#include <functional>

// The short messages of one page, shown one after another; who taps again gets the same one once, for longer.
// One with an action stays until it is dismissed; if it offers something, such as "查看", only until another
// message or page comes. One with a pill, such as "撤销", goes after four seconds like a plain one.
class SnackBars : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("")
  Q_PROPERTY(bool shown READ shown NOTIFY changed)
  Q_PROPERTY(QString text READ text NOTIFY changed)
  Q_PROPERTY(QString action READ action NOTIFY changed)
  Q_PROPERTY(QString pill READ pill NOTIFY changed)
  Q_PROPERTY(bool offers READ offers NOTIFY changed)
  Q_PROPERTY(bool covered MEMBER covered WRITE
                 setCovered)  // by a newer message of others: who still waits goes on waiting

 public:
  using Run = std::function<void()>;

  SnackBars();
  Q_INVOKABLE void show(QString text);
  void showAtOnce(QString text);  // in place of all others: one for each tap would queue up
  void showWithAction(QString text, QString label, Run run);
  void showWithPill(QString text, QString label, Run run);  // at once too

  bool shown() const { return !waiting.empty() && !held; }
  bool offers() const { return shown() && waiting.front().offers(); }
  void setCovered(bool now);
  QString text() const { return shown() ? waiting.front().text : QString(); }
  QString action() const { return shown() ? waiting.front().action : QString(); }
  QString pill() const { return shown() ? waiting.front().pill : QString(); }

  Q_INVOKABLE void run();   // the action or pill was pressed
  Q_INVOKABLE void hide();  // the one that is shown
  Q_INVOKABLE void clear();
  void endOffers();  // the user has gone on: they would only be in the way

 signals:
  void changed();

 private:
  struct Bar {
    QString text, action, pill;
    Run run;
    bool offers() const { return !action.isEmpty() && run; }
    bool saysTheSame(const Bar& other) const {
      return !run && !other.run && text == other.text && action == other.action;
    }
  };
  void add(Bar bar);
  void replaceAll(Bar bar);
  void present();

  std::deque<Bar> waiting;  // the first is shown, unless it is held
  bool covered = false, held = false;
  QTimer timer;
};
