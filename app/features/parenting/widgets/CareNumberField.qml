import QtQuick
import Tandri

CareField {
    maxLength: 10
    inputMethodHints: Qt.ImhFormattedNumbersOnly
}
