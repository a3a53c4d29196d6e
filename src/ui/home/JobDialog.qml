import QtQuick
import Vardel.Ui

// Name, state and choices of a new job, of a copy or of one that exists.
DialogCard {
    id: dialog

    required property JobDialogModel model
    readonly property bool isNew: model.purpose === JobDialogModel.Create

    title: Texts.of(["JobDialog_NewTitle", "JobDialog_DuplicateTitle", "JobDialog_EditTitle", "JobDialog_EditTitle"][model.purpose])
    error: model.error
    confirmText: Texts.of(isNew ? "JobDialog_Create" : "JobDialog_Save")
    confirmEnabled: !model.isSaving && (name.entered.trim() !== "" || reference.entered.trim() !== "")
    cancelEnabled: !model.isSaving
    width: Math.min(760, room.width)
    takesEscape: false

    onConfirmed: model.save({
        name: name.text,
        reference: reference.text,
        description: description.text,
        statusId: status.currentValue,
        locationId: location.currentValue,
        edgeStyleSetId: styles.currentValue,
        isCalibrated: calibrated.checked
    })
    onAboutToShow: {
        const job = model.job
        name.text = job.name
        reference.text = job.reference
        description.text = job.description
        status.currentIndex = Math.max(0, status.indexOfValue(job.statusId))
        location.currentIndex = location.indexOfValue(job.locationId)
        company.currentIndex = model.company
        styles.currentIndex = styles.indexOfValue(job.edgeStyleSetId)
        if (!isNew && !Theme.hasMouse)
            return // a finger brings the on-screen keyboard with a tap
        name.input.forceActiveFocus()
        name.input.cursorPosition = name.text.length
    }

    Connections {
        target: dialog.model
        function onStored() { dialog.close() }
    }

    readonly property bool _isLow: room.height < 650 // all of it stays in sight

    Column {
        width: parent.width
        topPadding: 5
        bottomPadding: dialog._isLow ? 0 : 15
        spacing: dialog._isLow ? 12 : 16

        Row {
            spacing: 16

            InputField {
                id: name
                objectName: "jobName"
                width: Math.round((dialog.availableWidth - 16) * 2 / 3)
                label: Texts.of("JobDialog_Name")
            }
            InputField {
                id: reference
                objectName: "jobReference"
                width: dialog.availableWidth - 16 - name.width
                label: Texts.of("JobDialog_Reference")
                placeholder: Texts.of("JobDialog_ReferenceUse")
            }
        }
        InputArea {
            id: description
            objectName: "jobDescription"
            width: parent.width
            height: implicitHeight - (dialog._isLow ? 40 : 0)
            label: Texts.of("JobDialog_Description")
        }
        Grid {
            columns: 2
            columnSpacing: 16
            rowSpacing: parent.spacing

            ChoiceField {
                id: status
                objectName: "jobStatus"
                width: (dialog.availableWidth - 16) / 2
                label: Texts.of("JobDialog_Status")
                model: dialog.model.statuses
                textRole: "name"
                valueRole: "id"
            }
            ChoiceField {
                id: location
                objectName: "jobLocation"
                width: status.width
                label: Texts.of("JobDialog_Location")
                model: dialog.model.locations
                textRole: "name"
                valueRole: "id"
            }
            ChoiceField {
                id: company
                objectName: "jobCompany"
                width: status.width
                enabled: dialog.model.purpose !== JobDialogModel.EditOpen
                label: Texts.of("JobDialog_Company")
                placeholder: Texts.of("JobDialog_KeepEdgeStyles")
                model: dialog.model.companies
                textRole: "name"
                onActivated: styles.currentIndex = 0
            }
            ChoiceField {
                id: styles
                objectName: "jobEdgeStyles"
                width: status.width
                enabled: company.enabled
                label: Texts.of("JobDialog_EdgeStyles")
                placeholder: Texts.of("JobDialog_KeepEdgeStyles")
                model: dialog.model.companies[company.currentIndex]?.sets ?? []
                textRole: "name"
                valueRole: "id"
            }
        }
        Item {
            width: parent.width
            height: 80
            visible: dialog.isNew

            Rectangle {
                anchors.fill: parent
                anchors.topMargin: 8
                radius: Theme.fieldRadius
                color: Theme.alt
            }

            TextLabel {
                x: 16
                y: 21
                text: Texts.of("JobDialog_Calibrated")
                strong: true
            }
            TextLabel {
                x: 16
                y: 46
                width: calibrated.x - 32
                text: Texts.of("JobDialog_CalibratedHelp")
                size: Theme.fieldSize
                color: Theme.ink2
            }
            Toggle {
                id: calibrated
                objectName: "jobCalibrated"
                checked: true
                anchors.right: parent.right
                anchors.rightMargin: 16
                anchors.verticalCenter: parent.verticalCenter
                anchors.verticalCenterOffset: 4
                Accessible.name: Texts.of("JobDialog_Calibrated")
            }
        }
    }
}
