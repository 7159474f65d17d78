#pragma once
#include <QString>
#include <stdexcept>
#include <typeinfo>

// A failure whose text is meant for the user. Any other exception is logged without its content, and the
// screen says what could not be done.
class UserFailure : public std::runtime_error {
 public:
  explicit UserFailure(const QString& message) : std::runtime_error(message.toStdString()) {}
  virtual QString message() const { return QString::fromUtf8(what()); }
};

// What the user reads about a failure: its own text, else the one that says what could not be done.
inline QString messageOf(const std::exception& failure, const QString& otherwise) {
  if (const auto* told = dynamic_cast<const UserFailure*>(&failure)) return told->message();
  qWarning("%s: %s", qUtf8Printable(otherwise), typeid(failure).name());
  return otherwise;
}
