#pragma once
#include <QString>
#include <optional>

// The number in a text as people type it, also with the digits and points of an input method for Chinese:
// 80。5. None when it is no number. Commas are not guessed at: 1,5 is one and a half to some.
std::optional<double> typedNumber(const QString& text);
