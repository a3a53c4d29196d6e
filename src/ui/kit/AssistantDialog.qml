import QtQuick
import Vardel.Ui

// A dialog of several steps: "Name - Step", "1 of 3", Back, Next or Finish, Cancel. Its content are
// AssistantStep items; all stay alive while it is open, so what was entered stays.
DialogCard {
    id: dialog

    default property alias steps: room.data
    property string name
    property bool hasBack: true
    property int at: 0
    readonly property AssistantStep step: room.children[at] ?? null
    readonly property int count: room.children.length

    signal finished // Finish was pressed; the owner closes the dialog

    function show(index) {
        if (index === at || index < 0 || index >= count)
            return
        step.exited()
        step.visible = false
        at = index
        _enter()
    }
    function _enter() {
        step.visible = true
        showTop()
        step.forceActiveFocus()
        step.entered()
    }
    function next() { at < count - 1 ? show(at + 1) : finished() }

    title: [name, step?.title].filter(part => part).join(" – ")
    note: count > 1 ? Texts.of("Assistant_Step").arg(at + 1).arg(count) : ""
    confirmText: step?.nextText || Texts.of(at === count - 1 ? "Button_Finish" : "Button_Next")
    confirmEnabled: step?.isReady ?? false
    onConfirmed: next()
    onAboutToShow: _enter()
    moreButtons: PushButton {
        objectName: "back"
        visible: dialog.hasBack && dialog.at > 0
        enabled: dialog.step?.mayGoBack ?? false
        text: Texts.of("Button_Back")
        onClicked: dialog.show(dialog.at - 1)
    }

    content: Item {
        id: room
        width: parent.width
        height: dialog.scrolls ? dialog.step?.height ?? 0 : parent.height
    }
}
