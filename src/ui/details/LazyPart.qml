import QtQuick

// Made when it is first wanted; the part before stays until then.
Loader {
    id: part

    required property int index
    property int place: index // in the stack
    property LazyStack stack: parent
    readonly property bool wanted: stack?.current === place
    readonly property bool _isCleared: stack?.isCleared ?? false

    function _show() {
        if (wanted && status === Loader.Ready)
            stack.shown = part
    }
    active: false
    asynchronous: stack?.isLive ?? false
    visible: stack?.shown === part
    onVisibleChanged: if (!visible) focus = false // nobody types into what is out of sight
    width: stack?.width ?? 0
    onWantedChanged: {
        active = active || wanted
        _show()
    }
    on_IsClearedChanged: if (_isCleared) active = false
    onLoaded: _show()
}
