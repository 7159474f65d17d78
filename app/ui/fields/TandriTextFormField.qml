import QtQuick
import Tandri

// A field of a form that is checked as a whole when it is saved: its error also colours the outline.
TandriTextField {
    labelText.size: 13
    labelText.lineFactor: 1.4
    labelGap: 6
    errorText.size: 12
    errorText.weight: 500
    outlinesError: true
    counted: false
}
