#pragma once
#include <QKeyEvent>

// Lets the field in use take in the word that an input method is still composing, so that its text can be
// read for good.
void takeInComposedWord();

bool isWordComposed();  // at this moment

// Whether the input method takes a key that has only now got to a text: before, it was not asked.
bool composes(const QKeyEvent& key);
