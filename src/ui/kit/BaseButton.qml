import QtQuick
import QtQuick.Templates as T

// What all buttons share: Return works like Space, and a click leaves the keyboard where the user works.
T.AbstractButton {
    id: button

    property bool ringed: visualFocus // shows the keyboard's focus

    implicitWidth: Math.max(implicitBackgroundWidth + leftInset + rightInset, implicitContentWidth + leftPadding + rightPadding)
    implicitHeight: Math.max(implicitBackgroundHeight + topInset + bottomInset, implicitContentHeight + topPadding + bottomPadding)
    focusPolicy: Qt.TabFocus
    hoverEnabled: true

    function activate() {
        if (checkable) {
            toggle()
            toggled()
        }
        click()
    }
    Keys.onReturnPressed: event => { if (!event.isAutoRepeat) activate() }
    Keys.onEnterPressed: event => { if (!event.isAutoRepeat) activate() }
}
