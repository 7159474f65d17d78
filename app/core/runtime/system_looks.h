#pragma once
#include <QObject>

// What the desktop says about looks. Tests set the values.
class SystemLooks : public QObject {
  Q_OBJECT

 public:
  static SystemLooks& instance();

  bool dark() const { return isDark; }
  bool highContrast() const { return isHighContrast; }
  qreal textFactor() const { return factor; }  // how much larger than designed texts are wanted

  void setDark(bool on) { set(isDark, on); }
  void setHighContrast(bool on) { set(isHighContrast, on); }
  void setTextFactor(qreal value) { set(factor, value); }

 signals:
  void changed();

 private:
  template<class T>
  void set(T& field, T value) {
    if (std::exchange(field, value) != value) emit changed();
  }

  bool isDark = false, isHighContrast = false;
  qreal factor = 1;
};
