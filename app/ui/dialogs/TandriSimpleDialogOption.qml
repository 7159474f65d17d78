import QtQuick
import QtQuick.Layouts
import Tandri

TandriMenuAction {
    Layout.fillWidth: true
    Keys.onUpPressed: nextItemInFocusChain(false).forceActiveFocus(Qt.TabFocusReason)
    Keys.onDownPressed: nextItemInFocusChain().forceActiveFocus(Qt.TabFocusReason)
}
