import QtQuick
import Vardel.Ui

// The page shown. A tap opens the pages of the job.
PictureField {
    id: selector

    required property TemplatingPageModel page

    objectName: "pageSelector"
    anchors.fill: parent
    text: page.pageName
    note: page.pageNote
    image: page.thumbnail
    marks: page.pageMarks
    open: flyout.visible
    onClicked: flyout.openBelow(selector)

    PageFlyout {
        id: flyout
        parent: selector
        page: selector.page
    }
}
