import QtQuick

// A click with the right button. Fingers have no buttons: without the devices named, any tap would do.
TapHandler {
    acceptedButtons: Qt.RightButton
    acceptedDevices: PointerDevice.Mouse | PointerDevice.TouchPad
}
