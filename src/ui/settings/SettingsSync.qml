import QtQuick
import Vardel.Ui

// How the jobs here stand with the cloud, and two ways to begin anew.
Column {
    id: page

    signal leaving // the data goes: what is asked next comes from the page below

    readonly property bool _isJobOpen: Shell.page !== "home"

    ProgramFacts { id: facts }
    JobFilters { id: filters }

    SettingLine {
        text: Texts.of("Settings_LastSync")

        TextLabel {
            objectName: "lastSync"
            text: isNaN(Shell.lastSync) ? Texts.of("Settings_NeverSynced") : Texts.ago(Shell.lastSync)
            strong: true
        }
    }
    SettingLine {
        text: Texts.of("Settings_Installation")

        TextLabel {
            text: facts.installationId
            color: Theme.ink2
        }
    }
    SettingChoice {
        group: "Cloud"
        key: "daysToSynchronize"
        text: Texts.of("Settings_JobSync")
        model: [[15, "FifteenDays"], [30, "ThirtyDays"], [45, "FortyFiveDays"], [60, "SixtyDays"], [90, "NinetyDays"],
                [180, "OneHundredEightyDays"], [365, "OneYear"], [0, "Forever"]].map(([days, name]) => ({name: Texts.of("SyncLimit_" + name), value: days}))
    }
    SettingLine {
        text: Texts.of("JobStatusVisibilityInput_PropertyTitle")

        ChoiceField { // what the home page's filter has, which can take several
            objectName: "statuses"

            readonly property var chosen: model.filter(status => status.isChosen)

            width: 264
            combo.Accessible.name: Texts.of("JobStatusVisibilityInput_PropertyTitle")
            model: [{name: Texts.of("JobStatusVisibilityInput_PropertyValueAll")}].concat(filters.statuses)
            textRole: "name"
            currentIndex: chosen.length === model.length - 1 ? 0 : chosen.length > 1 ? -1 : model.findIndex(status => status.isChosen)
            placeholder: chosen.map(status => status.name).join(", ")
            onActivated: index => filters.showStatuses(index ? [model[index].id] : [])
        }
    }
    SettingLine {
        text: Texts.of("Settings_Resync")
        note: Texts.of(!facts.canSyncJobs ? "Settings_ResyncNotAllowed" : Shell.isCloudConnected ? "Settings_ResyncNote" : "Settings_NoCloud")

        PushButton {
            objectName: "resync"
            icon.name: "sync"
            enabled: facts.canSyncJobs && Shell.isCloudConnected
            text: Texts.of("Settings_SyncAllJobs")
            onClicked: askResync.open()
        }
    }
    SettingLine {
        last: true
        text: Texts.of("Settings_Reset")
        note: page._isJobOpen ? Texts.of("Settings_ResetOnHome")
            : !Shell.isCloudConnected ? Texts.of("Settings_NoCloud") // there would be nothing to work with
            : facts.unsentJobs < 0 ? ""
            : facts.unsentJobs > 0 ? Texts.of("Settings_Unsent").arg(facts.unsentJobs) : Texts.of("Settings_AllSent")

        PushButton {
            objectName: "reset"
            kind: PushButton.Danger
            enabled: !page._isJobOpen && Shell.isCloudConnected
            text: Texts.of("Settings_ResetButton")
            onClicked: askReset.open()
        }
    }
    MessagePrompt {
        id: askResync
        title: Texts.of("ReSyncJobsConfirmationDialogTitle")
        message: Texts.of("ReSyncJobsConfirmationDialogMessage")
        confirmText: Texts.of("Settings_SyncAllJobs")
        onAnswered: answer => { if (answer === MessagePrompt.Primary) Shell.resync() }
    }
    MessagePrompt {
        id: askReset
        title: Texts.of("ResetDatabaseConfirmationDialogTitle")
        message: Texts.of("ResetDatabaseConfirmationDialogMessage")
        confirmKind: PushButton.Danger
        confirmText: Texts.of("Settings_ResetButton")
        onAnswered: answer => {
            if (answer !== MessagePrompt.Primary)
                return
            page.leaving()
            Shell.resetData()
        }
    }
}
