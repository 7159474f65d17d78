import QtQuick
import Tandri

Rectangle {
    implicitHeight: flow.height + 64
    color: Theme.palette.background

    Flow {
        id: flow
        x: 32
        y: 32
        width: parent.width - 64
        spacing: 32

        TandriSurface {
            width: parent.width
            height: 120
            raised: true
        }
        TandriSurface {
            width: 160
            height: 44
            radius: 22
            raised: true
        }
        TandriSurface {
            width: 24
            height: 24
            radius: 12
            raised: true
        }
        TandriSurface {
            width: 100
            height: 100
            radius: 4
            raised: true
            shadow.color: "#80000000"
        }
        TandriIcon { name: "favorite" }
        TandriIcon { name: "favorite"; filled: true }
        TandriIcon { name: "wb_sunny"; size: 40 }
    }
}
