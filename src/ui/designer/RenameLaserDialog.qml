import QtQuick
import Vardel.Ui

// Gives the connected laser a name; without one it has its own again.
DialogCard {
    id: dialog

    required property LaserModel laser

    title: Texts.of("Laser_RenameTitle")
    confirmText: Texts.of("Laser_RenameConfirm")
    confirmEnabled: name.error === ""
    onAboutToShow: {
        name.text = laser.state
        name.selectAll()
    }
    onConfirmed: {
        laser.rename(name.text.trim())
        close()
    }

    InputField {
        id: name
        objectName: "laserName"
        width: parent.width
        focus: true
        label: Texts.of("Laser_Name")
        error: text !== dialog.laser.state && dialog.laser.takenNames.includes(text.trim()) ? Texts.of("Laser_NameTaken") : ""
    }
}
