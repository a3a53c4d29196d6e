import QtQuick
import Vardel.Ui

// The dialogs that any page opens with Shell.showDialog(). Each is made when it is wanted, between frames.
Item {
    id: dialogs

    readonly property var _all: ({
        SettingsDialog: settings, SupportDialog: support, HelpDialog: help, AboutDialog: about, Notices: notices,
        UpdateDialog: update, WelcomeMessage: welcome, ReleaseNotes: releaseNotes
    })

    function _show(dialog, name, from) {
        const end = wasShown => {
            if (!dialog.destroy) // the window goes
                return
            dialog.destroy()
            Shell.dialogClosed(name, wasShown)
        }
        dialog.closed.connect(() => end(true))
        Shell.page === from ? dialog.open() : end(false)
    }

    Connections {
        target: Shell
        function onDialogWanted(name, page) {
            const from = Shell.page
            const made = dialogs._all[name].incubateObject(dialogs, page ? {page: page} : {})
            if (made.status === Component.Ready)
                dialogs._show(made.object, name, from)
            else
                made.onStatusChanged = status => { if (status === Component.Ready) dialogs._show(made.object, name, from) }
        }
    }
    Component { id: settings; SettingsDialog {} }
    Component { id: support; SupportDialog {} }
    Component { id: help; HelpDialog {} }
    Component { id: about; AboutDialog {} }
    Component { id: notices; NoticesDialog {} }
    Component { id: update; UpdateDialog {} }
    Component {
        id: welcome

        TextDialog {
            name: "WelcomeMessage"
            height: Math.min(420, room.height)
            onOpened: seen.value = true

            Setting { id: seen; group: "General"; key: "ShowNotWelcomeMessage" }
        }
    }
    Component { id: releaseNotes; TextDialog { name: "ReleaseNotes" } }
}
