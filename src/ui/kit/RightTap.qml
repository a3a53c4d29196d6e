import QtQuick

// A click with the right button. Fingers have no buttons, so any of their taps would do; GNOME's mouse is one of them to
// Qt, and only tells afterwards which button it was.
TapHandler {
    signal clicked

    acceptedButtons: Qt.RightButton
    acceptedDevices: PointerDevice.Mouse | PointerDevice.TouchPad
    onTapped: (point, button) => {
        if (button === Qt.RightButton)
            clicked()
    }
}
