import QtQuick

// A shelf with the outlines of the cartridges that will stand on it.
Rectangle {
    id: page

    readonly property real unit: Math.max(0.5, Math.min(width / 960, height / 720))

    gradient: Gradient {
        GradientStop { position: 0; color: "#f6f1e7" }
        GradientStop { position: 1; color: "#dfe7e4" }
    }

    Column {
        anchors.centerIn: parent
        spacing: 44 * page.unit

        Column {
            anchors.horizontalCenter: parent.horizontalCenter

            Row {
                anchors.horizontalCenter: parent.horizontalCenter
                spacing: 26 * page.unit

                Repeater {
                    model: ["#d9694f", "#e0a33e", "#5b9a78", "#4f86b8", "#8a6bb0"]

                    Rectangle {
                        id: place
                        required property color modelData
                        width: 104 * page.unit
                        height: 118 * page.unit
                        radius: 9 * page.unit
                        color: Qt.alpha(modelData, 0.10)
                        border.color: Qt.alpha(modelData, 0.55)
                        border.width: Math.max(1, 2 * page.unit)

                        Rectangle {
                            anchors.horizontalCenter: parent.horizontalCenter
                            y: 30 * page.unit
                            width: 76 * page.unit
                            height: 62 * page.unit
                            radius: 5 * page.unit
                            color: Qt.alpha(place.modelData, 0.16)
                        }
                    }
                }
            }

            Rectangle {
                width: 700 * page.unit
                height: 18 * page.unit
                radius: 4 * page.unit
                gradient: Gradient {
                    GradientStop { position: 0; color: "#c89f6d" }
                    GradientStop { position: 1; color: "#a87f50" }
                }
            }

            Rectangle {
                anchors.horizontalCenter: parent.horizontalCenter
                width: 672 * page.unit
                height: 12 * page.unit
                gradient: Gradient {
                    GradientStop { position: 0; color: "#30402a18" }
                    GradientStop { position: 1; color: "#00402a18" }
                }
            }
        }

        Column {
            anchors.horizontalCenter: parent.horizontalCenter
            spacing: 10 * page.unit

            Text {
                anchors.horizontalCenter: parent.horizontalCenter
                text: "Your shelf is empty"
                color: "#2f3a3d"
                font.pixelSize: 34 * page.unit
                font.weight: Font.DemiBold
            }

            Text {
                anchors.horizontalCenter: parent.horizontalCenter
                text: "The cartridges that you import will stand here."
                color: "#5d6a6c"
                font.pixelSize: 18 * page.unit
            }
        }
    }
}
