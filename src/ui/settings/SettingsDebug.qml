import QtQuick
import Vardel.Ui

// What developers look at on the pages. The settings dialog leaves it out.
Column {
    id: page

    SlabReport { id: report }

    enabled: !report.isRunning

    Repeater {
        model: ["basicInfo", "advanceInfo", "undoRedoHistory", "elements", "BoundingBox"]

        SettingSwitch {
            required property string modelData

            group: "Debug"
            key: modelData
            text: Texts.of("Debug_" + modelData)
        }
    }
    SettingLine {
        last: true
        visible: report.hasCompany
        text: Texts.of("Debug_SlabReport")
        note: report.error
        noteColor: Theme.err

        PushButton {
            objectName: "slabReport"
            text: Texts.of("Button_Save")
            onClicked: report.save()
        }
    }
}
