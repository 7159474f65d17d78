pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts
import Tandri

// The buttons above a text that is being written. Tab reaches them once, arrow keys move among them.
CrispRectangle {
    id: root

    Layout.fillWidth: true

    property bool canFormat: true
    property bool hasPhoto: false
    property bool hasVideo: false
    property bool hasStamp: false
    property bool compact: false // the buttons alone, without words
    property alias trailing: trailing.item

    property Item tabStop: first

    signal command(int command)
    signal photo()
    signal video()
    signal stamp()

    function moveFocus(step: int) {
        const tools = []
        for (const group of Array.from(flow.children))
            tools.push(...Array.from(group.children).filter(item => item.tip && item.visible && item.enabled))
        const next = tools[tools.indexOf(tabStop) + step]
        next?.forceActiveFocus(Qt.TabFocusReason)
    }

    implicitWidth: 640
    implicitHeight: flow.height + 8
    radius: 14
    color: Theme.palette.muted
    border.width: 1
    border.color: Theme.palette.border
    Accessible.role: Accessible.ToolBar

    component Group: Row {
        id: group

        Item {
            width: 9
            height: 38

            Rectangle {
                anchors.centerIn: parent
                width: 1
                height: 20
                visible: group.x > 0 // not at the start of a line
                color: Theme.palette.borderStrong
            }
        }
    }

    component Tool: TapArea {
        id: tool

        property string tip
        property string label // beside the icon
        property color ink: Theme.palette.text
        property real labelSize: 12.5
        property int labelWeight: 600

        implicitWidth: Math.max(38, implicitContentWidth + (text && icon.name ? 16 : 8))
        implicitHeight: Math.max(38, implicitContentHeight)
        radius: 10
        text: root.compact ? "" : label
        opacity: enabled ? 1 : 0.4
        focusPolicy: root.tabStop === tool ? Qt.StrongFocus : Qt.ClickFocus // a click ends the word that is being composed
        Accessible.name: tip
        Keys.onLeftPressed: root.moveFocus(-1)
        Keys.onRightPressed: root.moveFocus(1)
        onActiveFocusChanged: if (activeFocus) root.tabStop = tool
        onDoubleClicked: {} // works once: the second click would take it back, or put a stamp twice

        contentItem: ButtonLabel {
            icon: tool.icon.name
            iconColor: tool.ink
            gap: 4
            text: tool.text
            size: tool.labelSize
            weight: tool.labelWeight
            color: tool.ink
        }
        TandriTooltip {
            control: tool
            text: tool.tip
        }
    }

    component Format: Tool {
        required property int command
        enabled: root.canFormat
        labelSize: 14
        onClicked: root.command(command)
    }

    Flow {
        id: flow
        y: 4
        width: root.width - 9

        Group {
            Format {
                id: first
                text: "H1"
                labelWeight: 800
                tip: qsTr("大标题")
                command: JournalRichCommand.Heading1
            }
            Format {
                text: "H2"
                labelWeight: 700
                tip: qsTr("小标题")
                command: JournalRichCommand.Heading2
            }
        }
        Group {
            Format {
                icon.name: "format_bold"
                tip: qsTr("加粗")
                command: JournalRichCommand.Bold
            }
            Format {
                icon.name: "format_italic"
                tip: qsTr("斜体")
                command: JournalRichCommand.Italic
            }
            Format {
                icon.name: "ink_highlighter"
                ink: Theme.palette.tertiary
                tip: qsTr("重点高亮")
                command: JournalRichCommand.Highlight
            }
        }
        Group {
            Format {
                icon.name: "format_list_bulleted"
                tip: qsTr("项目列表")
                command: JournalRichCommand.Bullet
            }
            Format {
                icon.name: "checklist"
                ink: Theme.palette.secondary
                tip: qsTr("待办清单")
                command: JournalRichCommand.Checklist
            }
            Format {
                icon.name: "format_quote"
                tip: qsTr("引用批注")
                command: JournalRichCommand.Quote
            }
            Format {
                icon.name: "horizontal_rule"
                tip: qsTr("分割线")
                command: JournalRichCommand.Divider
            }
        }
        Group {
            visible: root.hasPhoto || root.hasVideo

            Tool {
                visible: root.hasPhoto
                icon.name: "add_photo_alternate"
                label: qsTr("照片")
                tip: qsTr("添加照片")
                ink: Theme.palette.primary
                color: Theme.palette.primarySoft
                onClicked: root.photo()
            }
            Tool {
                visible: root.hasVideo
                icon.name: "videocam"
                label: qsTr("视频")
                tip: qsTr("添加视频")
                ink: Theme.palette.secondary
                onClicked: root.video()
            }
        }
        Group {
            visible: root.hasStamp

            Tool {
                icon.name: "bookmark_add"
                label: qsTr("当日印记")
                tip: qsTr("插入当日时光印记")
                ink: Theme.palette.tertiary
                onClicked: root.stamp()
            }
        }
        Group {
            visible: trailing.item !== null && !root.compact

            Slot {
                id: trailing
                anchors.verticalCenter: parent.verticalCenter
            }
        }
    }
}
