import QtQuick
import Vardel.Ui

// What went wrong, for support.
DialogCard {
    id: dialog

    readonly property bool _isWhole: summary.entered.length >= 10
        && [type, severity, workaround, frequency].every(field => field.currentText.trim() !== "")

    title: Texts.of("Help_Report")
    width: Math.min(760, room.width)
    takesEscape: false
    cancelEnabled: !report.isSending
    error: report.error
    confirmText: Texts.of("Report_Send")
    confirmEnabled: _isWhole && !report.isSending
    onConfirmed: report.send({
        summary: summary.text,
        type: type.currentIndex,
        severity: severity.currentIndex,
        workaround: workaround.currentIndex,
        frequency: frequency.currentIndex,
        steps: steps.text,
        actual: actual.text,
        expected: expected.text
    })
    onAboutToShow: summary.input.forceActiveFocus()

    ProblemReport {
        id: report
        onSent: dialog.close()
    }
    Column {
        width: parent.width
        topPadding: 5
        spacing: 16

        InputField {
            id: summary
            objectName: "reportSummary"
            width: parent.width
            label: Texts.of("Report_Summary")
            placeholder: Texts.of("Report_SummaryHelp")
        }
        Grid {
            id: choices
            width: parent.width
            columns: 2
            spacing: 16

            component Choice: ChoiceField {
                width: (choices.width - 16) / 2
                placeholder: Texts.of("Report_Choose")
            }

            Choice {
                id: type
                objectName: "reportType"
                label: Texts.of("Report_Type")
                model: report.types
            }
            Choice {
                id: severity
                objectName: "reportSeverity"
                label: Texts.of("Report_Severity")
                model: report.severities
            }
            Choice {
                id: workaround
                objectName: "reportWorkaround"
                label: Texts.of("Report_Workaround")
                model: report.workarounds
            }
            Choice {
                id: frequency
                objectName: "reportFrequency"
                label: Texts.of("Report_Frequency")
                model: report.frequencies
            }
        }
        InputArea {
            id: steps
            objectName: "reportSteps"
            width: parent.width
            label: Texts.of("Report_Steps")
        }
        InputArea {
            id: actual
            objectName: "reportActual"
            width: parent.width
            label: Texts.of("Report_Actual")
        }
        InputArea {
            id: expected
            objectName: "reportExpected"
            width: parent.width
            label: Texts.of("Report_Expected")
        }
        Row {
            spacing: 16

            PushButton {
                objectName: "reportFiles"
                icon.name: "attach_file"
                text: Texts.of("Report_AddFiles")
                onClicked: report.files.show()
            }
            TextLabel {
                height: 48
                text: report.files.paths.length === 1 ? Texts.of("Report_Attachment")
                                                      : Texts.of("Report_Attachments").arg(report.files.paths.length)
                color: Theme.ink2
            }
        }
    }
}
