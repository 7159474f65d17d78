#pragma once
#include <QString>
#include <stdexcept>

// A failure whose text is meant for the user. Any other exception is logged without its content, and the
// screen says what could not be done.
class UserFailure : public std::runtime_error {
 public:
  explicit UserFailure(const QString& message) : std::runtime_error(message.toStdString()) {}
  QString message() const { return QString::fromUtf8(what()); }
};
