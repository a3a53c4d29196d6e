import QtQuick
import Vardel.Ui

Rectangle {
    property bool dark
    width: 800
    height: 1000
    color: Theme.canvas
    Binding { target: Theme; property: "dark"; value: dark }
    Column {
        x: 16; y: 16; spacing: 12
        Row { spacing: 12
            Repeater { model: ["Normal","Primary","Danger","Quiet"]
                PushButton { kind: index; text: modelData }
            }
            PushButton { text: "Sync"; icon.name: "sync" }
            IconButton { icon.name: "laser" }
        }
        Row { spacing: 12
            Repeater { model: 4
                PushButton { kind: index; text: "Off"; enabled: false }
            }
        }
        Row { spacing: 12
            InputField { label: "E-mail"; icon: "email"; text: "j.moss@acme.example"; width: 300 }
            InputField { label: "Password"; icon: "lock"; password: true; text: "hello"; width: 300; focus: true }
        }
        Row { spacing: 12
            InputField { placeholder: "Name"; error: "A job needs a name" }
            InputField { text: "Miller kitchen"; enabled: false }
        }
    }
}
