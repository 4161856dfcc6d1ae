import QtQuick
import tavrel.launcher

// The frame of a launcher-styled screen, around the Gen2LauncherPages that stand in it. The screen
// hands it the ShellModel that it owns.
PointSpace {
    id: shell

    required property var model
    property list<Item> actions // at the upper right
    property bool complete: false // all pages are known
    property bool captions: false // tabs that have no room for a name beside their glyph have it below
    default property alias pages: host.data
    readonly property Item page: pageList().find(page => page.name === model.current) || null
    readonly property var hints: {
        if (!complete) {
            return [] // the bar would be built anew for each page
        }
        const own = page ? page.hints : []
        const home = model.pages.length > 0 ? model.pages[0].name : ""
        model.current // decides too
        return model.adds_back(own.map(hint => hint.action))
               ? [{ action: "cancel", label: "Back", run: () => model.select(home) }].concat(own)
               : own
    }

    // The key that leads out closes an error first.
    readonly property bool failed: model.toast.shown && model.toast.kind === "error"
    readonly property var shownHints: !failed || Input.pointer ? hints
        : hints.filter(hint => hint.action !== "cancel").concat(
              [{ action: "cancel", label: "Dismiss", run: () => model.toast.hide_message() }])

    notice: toast.wanted && toast.item ? toast.height + 10 : 0

    // For an action beside the tabs, which directions lead past.
    function focusTab() {
        tabs.tab(model.pages.findIndex(page => page.name === model.current)).takeFocus()
    }

    function pageList() {
        return Array.from({ length: host.children.length }, (_, i) => host.children[i])
    }

    // Never while the space tells of its new size: what changes then would not follow it again.
    function measure() {
        model.set_view(width / Display.factor, height / Display.factor)
    }

    onWidthChanged: if (complete) measure()
    onHeightChanged: if (complete) measure()

    Component.onCompleted: {
        measure()
        for (const page of pageList()) {
            // Unseen until all else holds: layouts that have begun would not follow every change.
            page.visible = Qt.binding(() => page.name === model.current)
            page.compact = Qt.binding(() => model.compact)
            page.anchors.fill = host
            model.add_page(page.name, page.label, page.glyph)
        }
        complete = true
        for (let i = 0; i < actions.length; ++i) {
            actions[i].parent = corner
            actions[i].anchors.verticalCenter = corner.verticalCenter
        }
    }

    Connections {
        target: Display
        function onChanged() { shell.measure() }
    }

    Connections {
        target: shell.model
        function onSelected() {
            Input.land(shell.page)
            tabs.follow()
        }
        function onLayersWanted(place) {
            const at = toast.mapToItem(null, 0, 0)
            console.info("launcher layers " + place + ": art=" + shell.model.artShare.toFixed(2)
                         + ", veil " + veil.color + " " + veil.opacity.toFixed(2) + ", page "
                         + shell.model.current + ", toast " + (toast.item?.visible ?? false) + " "
                         + (toast.item?.opacity ?? 0).toFixed(2) + " " + Math.round(at.x) + ","
                         + Math.round(at.y) + " " + toast.width + "x" + toast.height)
        }
    }

    ActionKey {
        action: "page_up"
        onPressed: shell.model.step_page(-1)
    }
    ActionKey {
        action: "page_down"
        onPressed: shell.model.step_page(1)
    }

    // Behind the pages: the theme's backdrop, which gives way to the art below this window's pages,
    // and a veil that keeps texts legible on it.
    Image {
        anchors.fill: parent
        source: "image://backdrop/" + Theme.mode
        opacity: 1 - shell.model.artShare
    }
    Rectangle {
        id: veil

        anchors.fill: parent
        color: Theme.backdropBottom
        opacity: shell.model.artShare * (Theme.dark ? 0.76 : 0.72)
        visible: opacity > 0
    }
    Rectangle { // a dark title leaves the tabs too little contrast under the veil alone
        width: parent.width
        height: 2.5 * (top.y + top.height)
        opacity: 0.8 * shell.model.artShare
        gradient: Gradient {
            GradientStop { position: 0.35; color: Theme.backdropBottom }
            GradientStop { position: 1; color: Theme.alpha(Theme.backdropBottom, 0) }
        }
    }

    Item {
        id: top

        x: shell.model.sideMargin + Display.left
        y: shell.model.topMargin + Display.top
        width: parent.width - 2 * shell.model.sideMargin - Display.left - Display.right
        height: 48

        Title {
            id: clock

            function read() { text = Qt.formatTime(new Date(), "HH:mm") }

            anchors.verticalCenter: parent.verticalCenter
            visible: width + 8 + tabs.width <= top.width - corner.width
            size: Theme.FONT_BODY
            Component.onCompleted: read()

            Timer {
                interval: 1000
                running: true
                repeat: true
                onTriggered: clock.read()
            }
        }

        Row {
            id: tabs

            // The keys that turn the pages stand beside the tabs where there is room for them.
            readonly property bool hinted: {
                let needed = clock.width + corner.width + 16 + pageUp.implicitWidth + pageDown.implicitWidth
                for (let i = 0; i < repeater.count; ++i) {
                    needed += (repeater.itemAt(i)?.implicitWidth ?? 0) + spacing
                }
                return shell.model.namesTabs && needed <= top.width
            }

            // What a glyph's tab may take, for all of them to stay in the window.
            readonly property real share: {
                const room = top.width - corner.width - (repeater.count - 1) * spacing
                return shell.model.namesTabs ? Infinity : Math.floor(room / repeater.count)
            }

            function tab(index) {
                const count = repeater.count
                return repeater.itemAt((index + count) % count)
            }
            function follow() {
                for (let i = 0; i < repeater.count; ++i) {
                    if (repeater.itemAt(i)?.active) {
                        Input.setEdgeUp(repeater.itemAt(i))
                    }
                }
            }

            // In the middle, unless what stands beside it needs the room.
            x: Math.max(clock.visible ? clock.width + 8 : 0,
                        Math.min((top.width - width) / 2, top.width - corner.width - width - 8))
            visible: shell.model.pages.length > 1
            spacing: shell.model.namesTabs ? 6 : 2

            Gen2LauncherHint {
                id: pageUp

                visible: tabs.hinted && badge !== ""
                action: "page_up"
                onClicked: shell.model.step_page(-1)
            }

            Repeater {
                id: repeater

                model: shell.complete ? shell.model.pages : []

                Gen2LauncherButton {
                    required property int index
                    required property var modelData

                    width: Math.min(implicitWidth, tabs.share)
                    variant: Theme.TAB
                    aside: true
                    glyph: modelData.glyph
                    text: shell.model.namesTabs ? modelData.label : ""
                    tip: shell.model.namesTabs ? "" : modelData.label
                    caption: shell.captions ? tip : ""
                    active: shell.model.current === modelData.name
                    onClicked: shell.model.select(modelData.name)
                    onDirected: press => {
                        const next = press.x !== 0 ? tabs.tab(index + press.x)
                                   : press.y > 0 ? Input.landing() : null
                        if (next) {
                            next.takeFocus()
                        }
                        press.used = next !== null || press.y < 0 // nothing lies above
                    }
                }
                onItemAdded: tabs.follow()
            }

            Gen2LauncherHint {
                id: pageDown

                visible: tabs.hinted && badge !== ""
                action: "page_down"
                onClicked: shell.model.step_page(1)
            }
        }

        Row {
            id: corner

            anchors.right: parent.right
            height: parent.height
            spacing: Theme.GAP_MD

            Gen2LauncherBattery {
                anchors.verticalCenter: parent.verticalCenter
                worded: !shell.model.compact
            }
        }
    }

    Item {
        id: host

        // Room for focus rings lies outside of the margins.
        x: top.x - 8
        y: top.y + top.height + Theme.GAP_MD - 8
        width: top.width + 16
        height: parent.height - y
    }

    // Pages run on under the hints, and fade out there.
    Image {
        id: foot

        readonly property int start: Math.round(100 * y / shell.space.height)

        y: shell.space.height - height
        width: shell.space.width
        height: shell.model.bottomBand + 22 + Display.bottom
        visible: bar.visible && (shell.page?.fades ?? false)
        opacity: 1 - shell.model.artShare
        source: visible ? "image://backdrop/" + Theme.mode + "/" + start + "/100" : ""
    }
    Rectangle { // the same on art
        anchors.fill: foot
        visible: foot.visible
        opacity: 0.8 * shell.model.artShare
        gradient: Gradient {
            GradientStop { position: 0; color: Theme.alpha(Theme.backdropBottom, 0) }
            GradientStop { position: 1; color: Theme.backdropBottom }
        }
    }

    Gen2LauncherHintBar {
        id: bar

        anchors.bottom: parent.bottom
        anchors.bottomMargin: Display.bottom + (shell.model.bottomBand - height) / 2
        anchors.horizontalCenter: parent.horizontalCenter
        hints: shell.shownHints
        playKeys: shell.page?.playKeys ?? false
        room: shell.space.width - Display.left - Display.right - 8
    }

    Loader { // waits for the first message
        id: toast

        readonly property bool wanted: shell.model.toast.shown

        anchors.bottom: parent.bottom
        anchors.bottomMargin: shell.model.bottomBand + Display.bottom + 10
        anchors.horizontalCenter: parent.horizontalCenter
        onWantedChanged: {
            if (wanted && !item) {
                setSource("Gen2LauncherToast.qml", { model: shell.model.toast })
            }
        }
        onLoaded: {
            item.room = Qt.binding(() => toast.parent.width - 2 * shell.model.sideMargin)
            item.headroom = Qt.binding(() => toast.parent.height - toast.anchors.bottomMargin - 10)
        }
    }

    Rectangle {
        anchors.fill: parent
        z: 2000
        color: Theme.dark ? "black" : "white"
        opacity: shell.model.cover
        visible: opacity > 0
    }
}
