import QtQuick
import Vardel.Ui

// The sizes that the user keeps for a pair of fields. `favorites` holds sizes; its owner adds them.
Flyout {
    id: flyout

    required property Favorites favorites

    signal chosen(real width, real height)

    padding: 8
    contentWidth: 280
    contentHeight: Math.min(list.implicitHeight, 7 * 54)

    FavoriteList {
        id: list
        anchors.fill: parent
        rows: flyout.favorites.rows
        onChosen: row => {
            flyout.close()
            flyout.chosen(row.width, row.height)
        }
        onRemoved: index => flyout.favorites.remove(index)
    }
}
