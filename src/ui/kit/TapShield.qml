import QtQuick

// Lies below the controls of what floats over the drawing: taps beside them and turns of the wheel end here.
MouseArea {
    onWheel: event => event.accepted = true
}
