import Vardel.Ui

// Text of several lines: one line high, and more as it fills
InputArea {
    implicitHeight: 24 + Math.max(48, Math.min(input.contentHeight + 24, 136)) + (error ? 24 : 0)
}
