/*
 * Drives the matching of imported layers and styles to edge styles, and the widgets that offer
 * those styles. Stage wraps a piece of QML into a real, active window, so a test can click and
 * type through Ui and then read either the C++ model or the properties that the QML declares on
 * the window. A model is passed in as stageModel and stays owned by the test. The other tests call
 * the functions for choices and replacements without a window.
 */
#include "ui/designer/StyleMap.h"

#include "model/entities/EdgeStyleSetEntity.h"
#include "support/Ui.h"
#include "ui/Ui.h"
#include "ui/designer/EdgeStyleChoices.h"

#include <QQmlComponent>
#include <QQmlContext>
#include <QQmlEngine>
#include <gtest/gtest.h>

using namespace vardel;

namespace {

std::shared_ptr<const EdgeStyleSetEntity> styles()
{
    return std::make_shared<const EdgeStyleSetEntity>(EdgeStyleSetEntity::builtIn());
}

class Stage
{
public:
    Stage(const QByteArray &content, QObject *model)
    {
        prepareEngine(engine);
        engine.rootContext()->setContextProperty("stageModel", model);
        QQmlComponent component(&engine);
        component.setData(
            "import QtQuick; import Vardel.Ui; AppWindow { width: 800; height: 700; visible: true; " + content
                + " }",
            {});
        window.reset(qobject_cast<QQuickWindow *>(component.create()));
        EXPECT_TRUE(window) << component.errorString().toStdString();
        window->requestActivate();
        (void)QTest::qWaitForWindowActive(window.get(), kPatience);
    }
    Ui ui() { return Ui(window.get()); }

    // Declared before the window because members are destroyed in reverse order: the window and
    // its bindings must go while their engine still exists.
    QQmlEngine engine;
    std::unique_ptr<QQuickWindow> window;
};

} // namespace

TEST(StyleMap, LayersComeInWithTheStyleThatTheirRowShows)
{
    // Neither id can be shown by the list of styles, so rows 1 and 2 are expected to fall back to
    // Default, which is id 0 in the layers read at the end.
    constexpr int kRetired = 14, kUnknown = 99;
    LayerStyleMap map(
        styles(),
        {{.layerName = "EDGE", .edgeStyleId = 4},
         {.layerName = "OLD", .edgeStyleId = kRetired},
         {.layerName = "MYSTERY", .edgeStyleId = kUnknown},
         {.layerName = "NOTES", .edgeStyleId = 2}});
    Stage stage(
        R"(StyleMapList { width: 712; model: stageModel; heading: "Layer"; leftOut: "Not imported" })", &map);
    auto ui = stage.ui();
    const auto shown = [&](int row) {
        return ui.item("styleFor" + QString::number(row))->property("currentText").toString();
    };
    EXPECT_EQ(shown(0), "Eased And Polished");
    EXPECT_EQ(shown(1), "Default");
    EXPECT_EQ(shown(2), "Default");
    const QPoint square = ui.item("styleFor0")->mapToScene({20, 22}).toPoint();
    EXPECT_GT(stage.window->grabWindow().pixelColor(square).saturation(), 100) << "the style's colour";
    ui.click("styleFor1");
    ui.key(Qt::Key_Down);
    ui.key(Qt::Key_Return);
    EXPECT_EQ(shown(1), "Backsplash");
    ui.click("uses3");
    EXPECT_EQ(map.includedCount(), 3);

    const DxfLayers layers = map.layers();
    // Row 1 went from Default to 1 by a single Down, and row 3 still carries 2 although it was
    // unticked: leaving a layer out does not erase its style.
    const int expected[] = {4, 1, 0, 2};
    for (int i = 0; i < 4; ++i) {
        EXPECT_EQ(layers[i].edgeStyleId, expected[i]) << i;
        EXPECT_EQ(layers[i].included, i < 3) << i;
    }
}

TEST(StyleMap, TellsWhatBecomesOfStyles)
{
    // Accepted as proposed, kept, and left out
    const StyleMap map(styles(), {{21, "Pencil", {}, 4}, {5, "Bevel", {}, 5}, {23, "Notes", {}, 1, false}});
    // Style 5 maps to itself and so gets no entry. Style 23 is left out, which is told as -1 even
    // though it proposes style 1.
    EXPECT_EQ(map.replacements(), (QHash<int, int>{{21, 4}, {23, -1}}));
}

TEST(EdgeStyleChoices, AreForEdgesOfTheWantedKind)
{
    const auto ids = [](const QVariantList &choices) {
        QList<int> ids;
        for (const QVariant &choice : choices)
            ids << choice.toMap()["id"].toInt();
        return ids;
    };
    const EdgeStyleSetEntity &set = EdgeStyleSetEntity::builtIn();
    EXPECT_EQ(ids(edgeStyleChoices(set, kMitered | kDrillHole)), QList<int>({11, 16}));
    EXPECT_FALSE(ids(edgeStyleChoices(set, kText | kReference)).contains(12)) << "a style of texts";
    EXPECT_FALSE(ids(styleChoices(set)).contains(14)) << "not in use";
}

TEST(StylePickers, TellWhatTheUserPicks)
{
    Stage stage(
        R"(
        id: window
        property var ticked: []
        property string color
        EdgeStyleCheckFlyout {
            id: flyout
            styles: [{ id: 1, name: "One", color: "red" }, { id: 2, name: "Two", color: "blue" }, { id: 3, name: "Three", color: "lime" }]
            picked: [3]
            onChanged: window.ticked = picked
        }
        PushButton { objectName: "open"; x: 600; text: "Open"; onClicked: flyout.open() }
        ColorPicker { y: 400; selected: "#123456"; onPicked: color => window.color = color })",
        nullptr);
    auto ui = stage.ui();
    const auto color = [&] { return stage.window->property("color").toString(); };
    ui.click("color6");
    EXPECT_EQ(color(), "#fe2712");
    // Emptied so that a second picked signal would show: clicking the colour that is already
    // selected must leave this empty.
    stage.window->setProperty("color", "");
    ui.click("color6");
    EXPECT_EQ(color(), "") << "it is chosen already";
    ui.click("color1");
    EXPECT_EQ(color(), "#000000");

    ui.click("open");
    // The flyout stays open from tick to tick. It began with 3 picked, so the first two clicks add
    // 1 and 2 and the last one takes 3 out.
    ui.click("edgeStyle1");
    ui.click("edgeStyle2");
    ui.click("edgeStyle3");
    EXPECT_EQ(stage.window->property("ticked").toList(), QVariantList({1, 2}));
}

TEST(StylePickers, TakeKeysInOrderAlsoWhenThereAreMany)
{
    Stage stage(
        R"(
        id: window
        property int chosen: -1
        Flyout {
            id: flyout
            EdgeStyleGrid {
                focus: true
                styles: Array.from({ length: 40 }, (none, at) => ({ id: at, name: "Style " + at, color: "red" }))
                picked: [17]
                onChosen: id => { window.chosen = id; flyout.close() }
            }
        }
        PushButton { objectName: "open"; x: 600; text: "Open"; onClicked: flyout.open() })",
        nullptr);
    auto ui = stage.ui();
    // onChosen leaves picked alone, so the second round has to start from tile 17 again and not
    // from 26, where the first one ended.
    for (int round = 0; round < 2; ++round) {
        ui.click("open");
        ui.item("edgeStyle17");
        // The numbers fit a grid two tiles wide: four rows down from 17 is 25, and Right goes on
        // to 26, the first tile of the next row.
        for (const Qt::Key key : {Qt::Key_Down, Qt::Key_Down, Qt::Key_Down, Qt::Key_Down, Qt::Key_Right})
            ui.key(key);
        const auto *tile = ui.item("edgeStyle26");
        EXPECT_TRUE(tile->property("ringed").toBool());
        ui.key(Qt::Key_Space);
        EXPECT_TRUE(ui.waitGone("edgeStyle26"));
        EXPECT_EQ(stage.window->property("chosen").toInt(), 26) << round;
    }
}
