import QtQuick
import Tandri

// A text that somebody else has written. It is nothing but text, and stays in its own place whatever signs it
// is made of.
TandriText {
    textFormat: Text.PlainText
    clip: true
}
