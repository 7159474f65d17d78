import Tandri

PlaceholderSheet {
    required property QuickDiaperSheetState screen

    title: qsTr("快速记换尿布")
    symbol: "baby_changing_station"
    text: qsTr("一点就能记下的换尿布，很快会在这里。")
}
