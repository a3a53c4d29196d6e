import QtQuick

// A click with the right button, or with that on the side of a pen, which is the middle one. Fingers have no buttons,
// so any of their taps would do; GNOME's mouse is one of them to Qt, and only tells afterwards which button it was.
TapHandler {
    signal clicked

    acceptedButtons: Qt.RightButton | Qt.MiddleButton
    acceptedDevices: PointerDevice.Mouse | PointerDevice.TouchPad | PointerDevice.Stylus
    onTapped: (point, button) => {
        if (button === Qt.RightButton || (button === Qt.MiddleButton && point.device.type === PointerDevice.Stylus))
            clicked()
    }
}
