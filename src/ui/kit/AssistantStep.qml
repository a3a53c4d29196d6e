import QtQuick

// One step of an AssistantDialog. Its height is that of its content, unless the owner sets it.
FocusScope {
    property string title
    property bool isReady: true // Next and Finish can be pressed
    property bool mayGoBack: true
    property string nextText // in place of "Next" and "Finish"

    signal entered
    signal exited // another step shows

    width: parent?.width ?? 0
    height: childrenRect.height
    visible: false // until the dialog shows it
}
