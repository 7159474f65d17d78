import QtQuick
import Tandri

// Exports records for the doctor, as a table and as a page to print.
TandriRow {
    id: root

    property alias records: files.records
    property Item idle // the view after the texts while nothing runs

    RecordExport { id: files }
    TandriSpinner {
        id: spinner
        visible: files.busy
    }

    enabled: files.possible && !files.busy
    subtitle: files.busy ? qsTr("正在准备 PDF 和 CSV…") : qsTr("生成 PDF 和 CSV 文件，存好后交给医生")
    trailing: files.busy ? spinner : idle
    tappable: true
    onTap: files.run()
}
