import QtQuick
import Vardel.Ui

// Offers a newer version. One that the cloud requires ends the program when it is refused.
DialogCard {
    id: dialog

    readonly property bool _offered: news.hasRelease && (Shell.isCloudConnected || _wasOffered)
    property bool _wasOffered: false
    property bool _failed: false

    title: Texts.of(!_offered ? "Update_Title" : news.isUpdateRequired ? "ApplicationUpdateRequired" : "Update_Offered")
    titleColor: _offered && news.isUpdateRequired ? Theme.err : Theme.ink
    note: _offered ? news.release.version : ""
    width: Math.min(_offered ? 760 : 480, room.width)
    cancelText: Texts.of(!_offered ? "Button_Close" : news.isUpdateRequired ? "ApplicationUpdateRequiredExit" : "Update_Later")
    confirmText: _offered ? Texts.of("Update_Now") : ""
    confirmEnabled: Shell.isCloudConnected && !news.isUpdating
    onAboutToShow: _wasOffered = _offered
    onCancelled: if (_offered) news.ignoreUpdate()
    onConfirmed: {
        _failed = false
        news.update()
    }

    News {
        id: news
        onUpdateFailed: dialog._failed = true
    }
    Column {
        width: parent.width
        spacing: 12

        TextLabel {
            objectName: "noUpdate"
            width: parent.width
            visible: !dialog._offered
            text: Texts.of(Shell.isCloudConnected ? "ApplicationUpdateNoUpdates" : "Update_NoCloud")
            wrapMode: Text.Wrap
            elide: Text.ElideNone
        }
        TextLabel {
            objectName: "releaseTitle"
            width: parent.width
            visible: dialog._offered
            text: news.release.title ?? ""
            size: Theme.nameSize
            strong: true
        }
        TextLabel {
            visible: dialog._offered
            text: dialog._offered ? Texts.of("PackageReleasedDate").arg(Texts.ago(news.release.time)) : ""
            size: Theme.fieldSize
            color: Theme.ink2
        }
        TextLabel {
            width: parent.width
            visible: dialog._offered && text !== ""
            text: news.release.notes ?? ""
            wrapMode: Text.Wrap
            elide: Text.ElideNone
        }
        TextLabel {
            objectName: "updateProblem"
            width: parent.width
            visible: text !== ""
            text: !dialog._offered ? "" : !Shell.isCloudConnected ? Texts.of("Update_NoCloud")
                : dialog._failed ? Texts.of("Update_Failed") : news.isUpdateRequired ? Texts.of("Update_RequiredNote") : ""
            wrapMode: Text.Wrap
            elide: Text.ElideNone
            color: Theme.err
        }
    }
}
