#pragma once
#include <QKeyEvent>

// Tells texts that hold something else than words for a moment that they are read for good now.
class TextReading : public QObject {
  Q_OBJECT

 public:
  static TextReading& instance();

 signals:
  void begins();
};

// Lets the field in use take in the word that an input method is still composing, so that its text can be
// read for good.
void takeInComposedWord();

void commitComposedWord();  // the same while one writes on

bool isWordComposed();  // at this moment

// Whether the input method takes a key that has only now got to a text: before, it was not asked.
bool composes(const QKeyEvent& key);
