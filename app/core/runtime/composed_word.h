#pragma once

// Lets the field in use take in the word that an input method is still composing, so that its text can be
// read for good.
void takeInComposedWord();

bool isWordComposed();  // at this moment
