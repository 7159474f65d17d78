import Tandri

PlaceholderSheet {
    required property QuickFeedingSheetState screen

    title: qsTr("快速记喂养")
    symbol: "breastfeeding"
    text: qsTr("一点就能记下的喂养，很快会在这里。")
}
