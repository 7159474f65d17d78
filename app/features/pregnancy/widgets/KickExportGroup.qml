import Tandri

// Exports the kick records for the doctor.
TandriGroup {
    ExportRow {
        records: RecordExport.Kicks
        leading: CareTile { asset: "assets/icons/baby/note.png" }
        title: qsTr("导出给医生")
        idle: TandriIcon {
            name: "ios_share"
            size: 20
            color: Theme.palette.secondary
        }
    }
}
