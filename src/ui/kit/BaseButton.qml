import QtQuick
import QtQuick.Templates as T
import Vardel.Ui

// What all buttons share: Return works like Space, and a click leaves the keyboard where the user works.
T.AbstractButton {
    id: button

    property bool takesReturn: true
    property var openKeypad: null // of a field for numbers: the first digit typed there goes on in it
    property bool ringed: visualFocus || (_hadRing && activeFocus && focusReason === Qt.PopupFocusReason) // shows the keyboard's focus
    property bool _hadRing: false // and has it again when the menu or dialog that it opened closes

    implicitWidth: Math.max(implicitBackgroundWidth + leftInset + rightInset, implicitContentWidth + leftPadding + rightPadding)
    implicitHeight: Math.max(implicitBackgroundHeight + topInset + bottomInset, implicitContentHeight + topPadding + bottomPadding)
    focusPolicy: Qt.TabFocus
    hoverEnabled: Theme.hasMouse
    onVisualFocusChanged: if (visualFocus) _hadRing = true
    onVisibleChanged: if (!visible) focus = false // a key must not press what is gone

    function _return(event) {
        if (takesReturn && !event.isAutoRepeat)
            Looks.pressSpace(button)
        event.accepted = takesReturn // last: the space key goes through the same event object
    }
    Keys.onPressed: event => {
        event.accepted = openKeypad !== null && /^[0-9.,]$/.test(event.text) && !(event.modifiers & Qt.ControlModifier)
        if (event.accepted) {
            openKeypad()
            Window.activeFocusItem.type(event)
        }
    }
    Keys.onReturnPressed: event => _return(event)
    Keys.onEnterPressed: event => _return(event)
}
