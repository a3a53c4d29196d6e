pragma Singleton
import QtQuick
import Vardel.Ui

// Every colour and measure of the interface. Nothing else names a colour, so both themes stay whole.
QtObject {
    id: theme

    property bool dark: false
    property bool hasMouse: true // it is in use, no finger: things show that it is over them

    readonly property color title: dark ? "#0C1013" : "#1E272F"
    readonly property color titleHi: dark ? "#252D34" : "#34404A"
    readonly property color titleInk: "#F2F5F7"
    readonly property color titleInk2: "#A9B5BF"
    readonly property color titleOk: "#6FD39A"
    readonly property color titleWarn: "#F0B04A"

    readonly property color bar: dark ? "#1D242A" : "#DFE4E9"
    readonly property color barHi: dark ? "#2B343C" : "#CED6DD"
    readonly property color canvas: dark ? "#11151A" : "#EBEEF1"
    readonly property color stone: dark ? "#1E262D" : "#FFFFFF"
    readonly property color slab: dark ? "#2B343B" : "#D3DADF"
    readonly property color panel: dark ? "#283038" : "#FFFFFF"
    readonly property color alt: dark ? "#323C45" : "#F2F4F6"
    readonly property color press: dark ? "#3D4853" : "#CED6DD"
    readonly property color lift: dark ? "#55626D" : "#B4BEC7"
    readonly property color key: dark ? "#3A454F" : "#FFFFFF"
    readonly property color line: dark ? "#3A454F" : "#C6CFD7"
    readonly property color hair: dark ? "#353F48" : "#DEE4E9"
    readonly property color edge: dark ? "#75828E" : "#74818D"

    readonly property color ink: dark ? "#EEF2F5" : "#1A2229"
    readonly property color ink2: dark ? "#AAB6C1" : "#4A5763"
    readonly property color off: dark ? "#6A7681" : "#8E99A3"

    readonly property color accent: dark ? "#5FA8F5" : "#3D85DC"
    readonly property color fill: dark ? "#5FA8F5" : "#1F6BC2"
    readonly property color fillDown: dark ? "#86BEF9" : "#17559C"
    readonly property color inkFill: dark ? "#08131F" : "#FFFFFF"
    readonly property color accentInk: dark ? "#86BEF9" : "#1C63B5"
    readonly property color soft: dark ? "#1F3D5E" : "#D2E4FA"

    readonly property color ok: dark ? "#5CC98A" : "#17753F"
    readonly property color okSoft: dark ? "#1B3B2A" : "#DDF1E4"
    readonly property color warn: dark ? "#F0B04A" : "#8F5200"
    readonly property color warnSoft: dark ? "#43331A" : "#FCEBCB"
    readonly property color err: dark ? "#FF8A8A" : "#BF2830"
    readonly property color errSoft: dark ? "#472326" : "#FBE3E3"
    readonly property color errInk: dark ? "#2A0A0C" : "#FFFFFF"
    readonly property color errDown: dark ? "#FFB3B3" : "#98202A"
    readonly property color snap: dark ? "#E08CF0" : "#A736C2"
    readonly property color halo: dark ? "#66000000" : "#0F1A2229"
    readonly property color scrim: dark ? "#B3000000" : "#99101820"

    // Under the mouse, on any ground: half of what a press shows.
    readonly property color hover: Qt.rgba(press.r, press.g, press.b, 0.5)

    // Type sizes
    readonly property int labelSize: 13
    readonly property int fieldSize: 14
    readonly property int noteSize: 15
    readonly property int bodySize: 16
    readonly property int nameSize: 18
    readonly property int titleSize: 22
    readonly property int keySize: 24
    readonly property int pageTitleSize: 28
    readonly property int displaySize: 34

    // Radii
    readonly property int titleBarHeight: 48 // of each window
    readonly property int tagRadius: 4
    readonly property int fieldRadius: 8
    readonly property int tileRadius: 10
    readonly property int cardRadius: 12
    readonly property int dialogRadius: 16

    // Fades, in milliseconds
    readonly property int menuFade: 100
    readonly property int barFade: 120
    readonly property int dialogFade: 150

    // How much of a column of tiles is in sight. Where not all fit, the last one shows its upper half: there is more.
    function tilesInSight(room: real, tile: real, count: int): real {
        return count * tile <= room ? count * tile : Math.max(1, Math.floor(room / tile + 0.5) - 0.5) * tile
    }
    // Edge styles keep their stored colour; this is the one that can be read on the drawing.
    function edgeColor(stored: color): color { return Looks.shownEdgeColor(stored, dark) }
    function statusGround(status: color): color { return Qt.rgba(status.r, status.g, status.b, dark ? 0.28 : 0.15) }
    function between(a: color, b: color): color { return Qt.tint(a, Qt.rgba(b.r, b.g, b.b, 0.5)) }
}
