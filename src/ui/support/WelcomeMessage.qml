import Vardel.Ui

TextDialog {
    name: "WelcomeMessage"
    width: Math.min(640 + 48, room.width) // as wide as its picture
    onOpened: seen.value = true

    Setting { id: seen; group: "General"; key: "ShowNotWelcomeMessage" }
}
