import QtQuick
import Vardel.Ui

FocusScope {
    id: card

    required property StartPageModel model

    function submit() {
        email.error = model.isEmail(email.text.trim()) ? "" : Texts.of("SignIn_EmailIncorrect")
        password.error = password.text.trim() ? "" : Texts.of("SignIn_PasswordRequired")
        if (!email.error && !password.error && !model.isSigningIn)
            model.signIn(email.text.trim(), password.text, automatic.checked)
    }

    // Where it shows its fields and their button above an on-screen keyboard, or else the field in use
    readonly property real highest: Math.max((Window.window?.clearHeight ?? 0) - signIn.y - signIn.height - 8, 8 - (password.activeFocus ? password : email).y)
    readonly property bool _low: Window.height < 610 // then the last two buttons share a line
    readonly property int _rim: _low ? 16 : 28

    objectName: "signIn"
    width: 472
    height: exit.y + exit.height + _rim
    focus: visible
    onVisibleChanged: _begin()
    Component.onCompleted: _begin()

    function _begin() {
        password.text = visible ? model.password : ""
        if (!visible)
            return
        email.text = model.email
        automatic.checked = model.isAutomatic
        const next = email.text ? password : email
        next.forceActiveFocus()
    }

    Connections {
        target: card.model
        function onRefused(reason) { password.error = reason }
    }
    Rectangle {
        anchors.fill: parent
        radius: Theme.dialogRadius
        color: Theme.panel
        border.width: Theme.dark ? 1 : 0
        border.color: Theme.lift
    }
    TextLabel {
        x: 32
        y: card._rim - 2
        text: Texts.of("SignIn_Title")
        size: Theme.pageTitleSize
        strong: true
    }
    InputField {
        id: email
        objectName: "email"
        x: 32
        y: card._rim + (card._low ? 52 : 60)
        width: 408
        height: 76 + (error ? 23 : 0)
        label: Texts.of("SignIn_Email")
        icon: "email"
        inputMethodHints: Qt.ImhEmailCharactersOnly
        enabled: !card.model.isSigningIn
        onEdited: error = ""
        onAccepted: password.forceActiveFocus()
    }
    InputField {
        id: password
        objectName: "password"
        x: 32
        y: email.y + email.height + 20
        width: 408
        height: 76 + (error ? 23 : 0)
        label: Texts.of("SignIn_Password")
        icon: "lock"
        password: true
        enabled: !card.model.isSigningIn
        onEdited: error = ""
        onAccepted: card.submit()

        TextLabel {
            id: capsLock
            property bool isOn: false

            anchors.right: parent.right
            y: 1
            visible: isOn && password.activeFocus
            text: Texts.of("SignIn_CapsLock")
            size: Theme.fieldSize
            color: Theme.warn

            // Letters tell: the system does not say it everywhere.
            Connections {
                target: password.input.Keys
                function onPressed(event) {
                    const lower = event.text.toLowerCase(), upper = event.text.toUpperCase()
                    if (lower !== upper)
                        capsLock.isOn = (event.text === upper) !== Boolean(event.modifiers & Qt.ShiftModifier)
                    else if (event.key === Qt.Key_CapsLock)
                        capsLock.isOn = false
                }
            }
        }
    }
    Toggle {
        id: automatic
        objectName: "automatic"
        x: 32
        y: password.y + password.height + 12
        spacing: 14
        text: Texts.of("SignIn_Automatic")
        enabled: !card.model.isSigningIn
    }
    TextLabel {
        id: forgetful
        objectName: "noKeyStore"
        x: 32
        y: automatic.y + automatic.height
        width: 408
        visible: automatic.checked && card.model.isForgetful
        text: Texts.of("SignIn_AutomaticForgetful")
        size: Theme.noteSize
        wrapMode: Text.Wrap
        elide: Text.ElideNone
        color: Theme.ink2
    }
    PushButton {
        id: signIn
        objectName: "signInButton"
        x: 32
        y: automatic.y + 68 + (forgetful.visible ? forgetful.height : 0)
        width: 408
        height: 56
        kind: PushButton.Primary
        text: card.model.isSigningIn ? "" : Texts.of("SignIn_Title")
        enabled: !card.model.isSigningIn
        onClicked: card.submit()

        BusyRing {
            anchors.centerIn: parent
            visible: card.model.isSigningIn
        }
    }
    PushButton {
        id: forgot
        objectName: "forgotPassword"
        x: card._low ? 12 : (parent.width - width) / 2
        y: signIn.y + 68
        kind: PushButton.Quiet
        text: Texts.of("SignIn_ForgotPassword")
        enabled: !card.model.isSigningIn
        onClicked: if (email.text.trim()) reset.open()
    }
    Rectangle {
        id: divider
        x: 32
        y: forgot.y + 60
        width: 408
        height: 1
        visible: !card._low
        color: Theme.hair
    }
    PushButton {
        id: exit
        objectName: "exit"
        x: card._low ? 240 : 32
        y: card._low ? forgot.y : divider.y + 16
        width: 440 - x
        text: Texts.of("Start_Exit")
        onClicked: card.model.quit()
    }

    MessagePrompt {
        id: reset
        title: Texts.of("SignIn_ForgotPassword")
        message: Texts.of("SignIn_ResetQuestion").arg(email.text.trim())
        confirmText: Texts.of("SignIn_ResetSend")
        onConfirmed: card.model.forgotPassword(email.text.trim())
    }
}
