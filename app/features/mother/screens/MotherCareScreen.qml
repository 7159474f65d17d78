import QtQuick
import Tandri

PlaceholderPage {
    required property MotherCareScreenState screen

    title: qsTr("妈妈照护")
    symbol: "favorite"
    text: qsTr("补水、休息和心情，很快可以记在这里。")
}
