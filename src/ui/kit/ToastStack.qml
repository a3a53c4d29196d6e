import QtQuick
import Vardel.Ui

// The toasts of a page, stacked in the corner that it is anchored to.
ListView {
    id: stack

    required property Toasts toasts

    width: 320
    height: Math.min(contentHeight, parent.height - 24)
    model: toasts
    spacing: 16 // 8 between the halos
    interactive: contentHeight > height

    delegate: ToastCard {
        required property int toastId
        required property var model

        width: 320
        kind: model.kind
        title: model.title
        synopsis: model.synopsis
        details: model.details
        onClosed: stack.toasts.close(toastId)
    }
    add: Transition { NumberAnimation { property: "x"; from: 48; to: 0; duration: 160; easing.type: Easing.OutCubic } }
    remove: Transition { NumberAnimation { property: "opacity"; to: 0; duration: 200 } }
    displaced: Transition { NumberAnimation { property: "y"; duration: 160; easing.type: Easing.OutCubic } }
}
