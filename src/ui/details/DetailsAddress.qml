import QtQuick
import Vardel.Ui

Column {
    id: address

    required property DetailsField detail
    readonly property int _gap: 16

    component Line: InputField {
        property string part

        objectName: address.detail.objectName + "." + part
        label: Texts.of("Details_" + part)
        text: address.detail.value[part]
        onEdited: address.detail.setPart(part, text)
    }

    spacing: _gap

    TextLabel {
        height: 32
        text: address.detail.label
        strong: true
    }
    Line { width: parent.width; part: "streetLine1" }
    Line { width: parent.width; part: "streetLine2" }
    Flow {
        readonly property real _beside: width - state.width - postalCode.width - 2 * address._gap

        width: parent.width
        spacing: address._gap

        Line { width: parent._beside < 120 ? parent.width : parent._beside; part: "city" }
        ChoiceField {
            id: state
            objectName: address.detail.objectName + ".state"
            width: Math.max(104, Looks.nameWidth(combo.displayText, Theme.bodySize) + 72)
            label: Texts.of("Details_state")
            model: address.detail.choices
            textRole: "name"
            currentIndex: model.findIndex(state => state.id === address.detail.value.state)
            onActivated: index => address.detail.setPart("state", model[index].id)
        }
        Line { id: postalCode; width: 132; part: "postalCode" }
    }
}
