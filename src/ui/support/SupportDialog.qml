import QtQuick
import Vardel.Ui

// What to tell support, and how to reach it.
DialogCard {
    id: dialog

    readonly property var _pages: ["facts", "usb", "remote", "contact"]

    title: Texts.of("Support_Title")
    cancelText: Texts.of("Button_Close")
    width: Math.min(760, room.width)
    height: Math.min(732, room.height)
    scrolls: false

    top: SegmentTabs {
        id: tabs
        objectName: "supportTabs"
        width: dialog.availableWidth
        model: dialog._pages.map(name => Texts.of("Support_Page_" + name))
        onCurrentIndexChanged: dialog.showTop()
    }
    leftButtons: PushButton {
        objectName: "help"
        kind: PushButton.Quiet
        icon.name: "help_outline"
        text: Texts.of("Help_Title")
        onClicked: {
            dialog.close()
            Dialogs.open("HelpDialog") // the log tells of the first dialog only
        }
    }

    ProgramFacts { id: program }

    FactList {
        id: facts
        visible: tabs.currentIndex === 0
        facts: [
            ["Support_Version", program.version], ["Support_Cloud", Shell.cloudName],
            ["Support_System", program.system], ["Support_Kernel", program.kernel],
            ["Support_Computer", program.computer], ["Support_ComputerModel", program.computerModel],
            ["Support_Jobs", program.jobCount < 0 ? "" : program.jobCount],
            ["Settings_LastSync", isNaN(Shell.lastSync) ? Texts.of("Settings_NeverSynced") : Texts.ago(Shell.lastSync)]
        ].filter(([key, value]) => value !== "").map(([key, value]) => ({name: Texts.of(key), value: value}))
    }
    FactList {
        y: facts.height
        visible: facts.visible
        columns: 1
        facts: [{name: Texts.of("Settings_Installation"), value: program.installationId}]
    }
    HtmlPage {
        anchors.fill: parent
        visible: tabs.currentIndex === 1 || tabs.currentIndex === 3
        name: tabs.currentIndex === 1 ? "UsbLaser" : "ContactingSupport"
    }
    Column {
        width: parent.width
        visible: tabs.currentIndex === 2
        spacing: 16

        TextLabel {
            width: parent.width
            text: Texts.of(program.canStartRemoteSupport ? "Support_Remote" : "Support_NoRemote")
            wrapMode: Text.Wrap
            elide: Text.ElideNone
        }
        PushButton {
            objectName: "remoteSupport"
            visible: program.canStartRemoteSupport
            text: Texts.of("Support_StartRemote")
            onClicked: program.startRemoteSupport()
        }
        TextLabel {
            width: parent.width
            visible: text !== ""
            text: program.error
            wrapMode: Text.Wrap
            color: Theme.err
        }
    }
}
