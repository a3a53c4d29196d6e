/*
 * Tests the lists from which pages, slabs, layouts and photos are picked. Where a window is
 * needed, show puts one line of QML around a model, ui clicks and types in it, and the model or
 * the field is then asked for the outcome; slabs and layouts are checked without a window, by the
 * text of a role in their rows. Thumbnails arrive later and are waited for, while tiles are
 * counted to see that long lists make only a few of them.
 */
#include "session/OpenLayout.h"
#include "session/PhotoContext.h"
#include "support/Ui.h"
#include "ui/Ui.h"
#include "ui/designer/LayoutListModel.h"
#include "ui/designer/SlabPicker.h"
#include "ui/photos/PhotoPageChoice.h"
#include "ui/photos/PhotoPicker.h"

#include <QQmlComponent>
#include <QQmlEngine>

using namespace vardel;

namespace {

class Pictures : public testing::Test
{
protected:
    // A window around one line of QML, which finds the model under this name.
    template <class Model> Model &show(const QByteArray &content, std::unique_ptr<Model> shown)
    {
        // The reference is taken before the pointer moves into the fixture, which knows the model
        // only as a QObject; it is valid as long as the fixture keeps that model.
        Model &result = *shown;
        model = std::move(shown);
        prepareEngine(engine);
        QQmlComponent component(&engine);
        component.setData(
            "import QtQuick; import Vardel.Ui; AppWindow { id: window; width: 800; height: 700; visible: "
            "true;"
            "required property var model; "
                + content + "}",
            {});
        // A required property must be given while the component is created, or there would be no
        // window at all.
        window.reset(qobject_cast<QQuickWindow *>(
            component.createWithInitialProperties({{"model", QVariant::fromValue(model.get())}})));
        // A mistake in a test's QML ends here with its message instead of a null window further
        // on.
        if (!window)
            throw std::runtime_error(component.errorString().toStdString());
        window->requestActivate();
        (void)QTest::qWaitForWindowActive(window.get(), kPatience);
        ui = std::make_unique<Ui>(window.get());
        return result;
    }
    // In a job without pages, the name of a page is also its place and the number of its tile: the
    // fifth is called 5 and is shown as page5.
    void addPages(int count)
    {
        for (int i = 1; i <= count; ++i) {
            DrawingEntity page;
            page.id = QUuid::createUuid();
            page.name = QString::number(i);
            page.elements = rectangle(0, 0, 100, 60);
            open.job().addDrawing(page, false);
        }
    }
    // Names run 100, 101 and so on, so up to 999 they sort as text in the order in which the
    // photos were added.
    void addPhoto(const QString &page)
    {
        PhotoEntity photo(QString::number(open.job().photos.all().size() + 100));
        photo.id = QUuid::createUuid();
        photo.assignedDrawingName = page;
        open.job().photos.addPhoto(photo);
    }
    PagePicker &pickPages()
    {
        return show(
            "PickPicturesDialog { model: window.model; visible: true }",
            std::make_unique<PagePicker>(open.job().drawings()));
    }
    // Joins one role of all rows, so that a test compares a whole list at once. A picture is
    // written as "picture", or as "-" while it is null.
    static std::string textOf(const PictureList &list, int role = PictureList::Name)
    {
        QStringList texts;
        for (int row = 0; row < list.rowCount(); ++row) {
            const QVariant value = list.index(row).data(role);
            texts
                << (value.canConvert<QImage>() ? (value.value<QImage>().isNull() ? "-" : "picture")
                                               : value.toString());
        }
        return texts.join(", ").toStdString();
    }
    // The names come in the order in which the pages were picked, not in that of the job.
    std::string picked(const PagePicker &pages)
    {
        QStringList names;
        for (const auto &page : pages.picked())
            names << page->entity.name;
        return names.join(' ').toStdString();
    }

    // They are destroyed from the last to the first: ui before the window it works on, the window
    // before the model and the engine its QML needs, and the job at the end. Keep this order when
    // adding members.
    OpenLayout open;
    QQmlEngine engine;
    std::unique_ptr<QObject> model;
    std::unique_ptr<QQuickWindow> window;
    std::unique_ptr<Ui> ui;
};

// How many tiles there are, in sight or not
int countTiles(const QQuickItem *root)
{
    // The comparison counts as 1 or 0 for the item itself, before those below it are added.
    int count = root->objectName().startsWith("page");
    for (const QQuickItem *child : root->childItems())
        count += countTiles(child);
    return count;
}

} // namespace

TEST_F(Pictures, OnlyWhatIsInSightIsMade)
{
    addPages(200);
    PagePicker &pages = pickPages();
    ASSERT_TRUE(ui->item("page4"));
    EXPECT_LT(countTiles(window->contentItem()), 30);
    // Thumbnails do not depend on tiles: row 199 is page 200, which is far out of sight here.
    EXPECT_TRUE(QTest::qWaitFor(
        [&] { return !pages.index(199).data(PictureList::Thumbnail).value<QImage>().isNull(); }));

    QQuickItem *grid = ui->item("pickPages");
    QMetaObject::invokeMethod(grid, "positionViewAtEnd");
    ui->click("page200");
    EXPECT_EQ(picked(pages), "200");
    // More tiles are allowed after the jump, but still far fewer than the 200 pages.
    EXPECT_LT(countTiles(window->contentItem()), 60);
}

TEST_F(Pictures, AreTakenByKeysInAnyOrder)
{
    addPages(5);
    PagePicker &pages = pickPages();
    ASSERT_TRUE(ui->item("page5"));
    ui->key(Qt::Key_Tab);
    EXPECT_TRUE(ui->item("page1")->property("ringed").toBool());
    // Three tiles stand in a line, so the ring goes from 1 right to 2 and down to 5, which is
    // picked, then up to 2, which is picked next.
    for (const Qt::Key key : {Qt::Key_Right, Qt::Key_Down, Qt::Key_Space, Qt::Key_Up, Qt::Key_Space})
        ui->key(key);
    EXPECT_EQ(picked(pages), "5 2");
    // A click turns a page on or off: 1 is put at the end, giving 5 2 1, and then 5 is taken out,
    // which leaves 2 1.
    ui->click("page1");
    ui->click("page5");
    EXPECT_EQ(picked(pages), "2 1");
    ui->key(Qt::Key_Return);
    EXPECT_TRUE(pages.isConfirmed);
}

TEST_F(Pictures, SlabsAndLoosePiecesArePickedAtFirst)
{
    const auto piece = [&](bool isBacksplash) {
        const auto shape = std::make_shared<SlabShapeElement>();
        shape->finishedOutline = shape->unfinishedOutline = rectangle(0, 0, 100, 60);
        shape->isBacksplashShape = isBacksplash;
        shape->completeShapeSetup(*open.job().edgeStyleSet);
        return shape;
    };
    // Slabs 1 and 5 get an ordinary piece, 2 a backsplash and 3 nothing, while 4 has a piece but
    // is deleted.
    for (int i = 1; i <= 5; ++i) {
        const auto slab = SlabElement::createSlabForProduct(open.layout().entity.slabProducts.front());
        slab->slabSequence = i;
        slab->isDeleted = i == 4;
        if (i != 3)
            slab->assignShapeToSlab(piece(i == 2));
        open.slabs().push_back(slab);
    }
    open.layout().entity.unassignedSlabShapes = {piece(false), piece(false)};

    using enum PrintSlabLabelSize;
    // The label size decides what is listed: Size4x6 has the slabs with ordinary pieces and one
    // row for the loose ones, Size3x4 the slab with the backsplash, and Size3x4Remnant both kinds
    // of slabs without the loose pieces. Empty and deleted slabs are in none of them.
    SlabPicker slabs(open.layout(), Size4x6), splashes(open.layout(), Size3x4);
    EXPECT_EQ(textOf(slabs), "Slab 1, Slab 5, Unassigned");
    EXPECT_EQ(textOf(splashes), "Slab 2");
    EXPECT_EQ(textOf(SlabPicker(open.layout(), Size3x4Remnant)), "Slab 1, Slab 2, Slab 5");
    // Takes places counted from 0, not the numbers in the names: 0 and 4 are Slab 1 and Slab 5.
    const auto ids = [&](std::initializer_list<int> slabs) {
        QList<QUuid> ids;
        for (const int slab : slabs)
            ids << open.slabs()[slab]->uuid;
        return ids;
    };
    EXPECT_EQ(slabs.picked(), ids({0, 4}));
    EXPECT_TRUE(slabs.isUnassignedPicked());
    EXPECT_TRUE(QTest::qWaitFor(
        [&] { return textOf(slabs, PictureList::Thumbnail) == "picture, picture, picture"; }));

    slabs.toggleAll();
    EXPECT_TRUE(slabs.picked().empty());
    EXPECT_FALSE(slabs.isUnassignedPicked()) << "follows what is picked now";
    // Place 3 is the deleted Slab 4, which has no row, so only Slab 5 in the second row is chosen.
    // The last row follows the flag, not the ids.
    slabs.pick(ids({3, 4}), false);
    EXPECT_EQ(textOf(slabs, PictureList::Chosen), "false, true, false");
    // If no slab picked before is in the list, all three rows are picked as at first, even when
    // the flag leaves out the loose pieces.
    for (const bool withUnassigned : {false, true}) {
        SlabPicker again(open.layout(), Size4x6);
        again.pick(ids({3}), withUnassigned);
        EXPECT_EQ(again.pickedCount(), 3) << "of the slabs picked before none is left";
    }
}

TEST_F(Pictures, LayoutsFollowTheJob)
{
    LayoutListModel layouts;
    layouts.setSession(open.session);
    LayoutEntity second;
    second.name = "Cheaper";
    second.slabs = {SlabElement::createSlabForProduct(open.layout().entity.slabProducts.front())};
    const auto added = open.job().layouts().addLayout(std::move(second));
    EXPECT_EQ(textOf(layouts), "Layout 1, Cheaper");
    // The first layout has no slabs to draw, so its picture stays null and only that of the second
    // is waited for.
    EXPECT_TRUE(QTest::qWaitFor([&] { return textOf(layouts, PictureList::Thumbnail) == "-, picture"; }));
    open.job().layouts().layoutActivate(added);
    EXPECT_EQ(textOf(layouts, PictureList::Chosen), "false, true");
    // By now the second layout is active, so the one deleted is not in use; its row must go
    // without setting the session again.
    const auto first = open.job().layouts().list().front();
    ASSERT_TRUE(QCoro::waitFor(open.job().layouts().deleteLayout(first)));
    EXPECT_EQ(textOf(layouts), "Cheaper");
}

TEST_F(Pictures, APhotoBelongsToAPageOrToTheJob)
{
    addPages(2);
    PhotoPageChoice &choice
        = show("PhotoPageField { x: 100; y: 100; model: window.model }", std::make_unique<PhotoPageChoice>());
    choice.setSession(open.session);
    QStringList chosen;
    QObject::connect(&choice, &PhotoPageChoice::chosen, [&](QUuid page) {
        const auto found = open.job().findDrawing(page);
        chosen << (found ? found->entity.name : "none");
    });
    const auto shown = [&] { return ui->item("photoPage")->property("text").toString().toStdString(); };
    EXPECT_EQ(shown(), "General");

    choice.show(open.job().drawings()[1]->entity.id);
    EXPECT_EQ(shown(), "2 (P2)");
    ui->tap("photoPage");
    ui->tap("page2"); // after the job in general
    EXPECT_TRUE(ui->waitGone("page2"));
    EXPECT_EQ(shown(), "1 (P1)");
    ui->tap("photoPage");
    // The first entry stands for the job, and its id belongs to no page, so it is noted as "none".
    ui->tap("page1");
    EXPECT_TRUE(ui->waitGone("page1"));
    // Only what the user taps is announced. Had show done so too, page 2 would stand at the front.
    EXPECT_EQ(chosen.join(' ').toStdString(), "1 none");

    choice.showText("Several pages");
    EXPECT_EQ(shown(), "Several pages");
    const auto third = open.job().createBlankDrawing();
    choice.show(third->entity.id);
    addPages(1);
    EXPECT_EQ(shown(), "Page 3") << "stays when the job gets another page";
    // When the page shown is deleted, the field falls back to the job in general.
    ASSERT_TRUE(QCoro::waitFor(open.job().deleteDrawing(third)));
    EXPECT_EQ(shown(), "General");
}

TEST_F(Pictures, LieUnderTheNamesOfTheirGroups)
{
    // The groups are sorted by name, so Bath has row 0 and Kitchen rows 1 and 2. Tiles are
    // numbered anew in each group, while rows run through all of them.
    for (const char *page : {"Kitchen", "Bath", "Kitchen"})
        addPhoto(page);
    const PhotoPicker &photos = show(
        "GroupedPictures { anchors.fill: parent; model: window.model; onChosen: index => "
        "window.model.toggle(index) }",
        std::make_unique<PhotoPicker>(open.job()));
    ui->click("page2"); // only the kitchen has a second one
    EXPECT_EQ(photos.pickedRows(), std::vector{2});

    // The first photo moves from Kitchen to Bath, which now has rows 0 and 1, so page2 is found
    // there. The photo picked before is alone in Kitchen, still at row 2, and stays picked.
    const auto &first = open.job().photos.all().front();
    first->entity.assignedDrawingName = "Bath";
    // The picker cannot notice a change made directly in the entity; it regroups on this event,
    // which therefore has to come after the change.
    emit open.job().session.events.photoThumbnail(first.get());
    ui->click("page2");
    EXPECT_EQ(photos.pickedRows(), (std::vector{2, 1}));
}

TEST_F(Pictures, OfManyGroupsOnlyWhatIsInSightIsMade)
{
    // Makes one group of 100 photos and ten groups of 10, from Unit 10 to Unit 19.
    for (int i = 0; i < 200; ++i)
        addPhoto(i < 100 ? "A long one" : "Unit " + QString::number(i / 10));
    PhotoPicker &photos = show(
        "GroupedPictures { anchors.fill: parent; objectName: 'groups'; model: window.model; onChosen: index "
        "=> window.model.pickOnly(index) }",
        std::make_unique<PhotoPicker>(open.job()));
    QQuickItem *groups = ui->item("groups");
    // A part of 0 is the top and 1 the end, where contentY is the height of the content less the
    // part in sight.
    const auto scrollTo = [&](double part) {
        const double way = groups->property("contentHeight").toDouble() - groups->height();
        groups->setProperty("contentY", way * part);
    };
    ASSERT_TRUE(ui->item("page9"));
    EXPECT_LT(countTiles(window->contentItem()), 60);
    ui->flick({300, 500}, {0, -300});
    EXPECT_GT(groups->property("contentY").toDouble(), 100);
    // A flick that is still running would go on changing contentY after scrollTo has set it.
    ASSERT_TRUE(QTest::qWaitFor([&] { return !groups->property("moving").toBool(); }));
    // The long group takes up roughly the first half of the height, so a quarter of the way is
    // near its middle.
    scrollTo(0.25);
    // The click is repeated until it meets a tile. That works because this view calls pickOnly;
    // with toggle, a second click could undo the first.
    ASSERT_TRUE(QTest::qWaitFor([&] {
        ui->click(QPoint(100, 350)); // in the middle of the long one, once it is there
        return photos.pickedCount() == 1;
    }));
    const int middle = photos.pickedRows().front();
    EXPECT_TRUE(middle > 20 && middle < 80) << middle;
    scrollTo(1);
    ASSERT_TRUE(QTest::qWaitFor([&] { return countTiles(window->contentItem()) < 60 && ui->has("page10"); }));
    ui->click("page10");
    // The tenth photo of the last group has row 100 + 9 * 10 + 9 = 199.
    EXPECT_EQ(photos.pickedRows(), std::vector{199});

    // The chosen one is in sight when the list is shown again, and the keys bring further ones there.
    groups->setVisible(false);
    // Scrolled to the top while hidden, the list can only get past 1000 by going to the chosen
    // photo itself when it is shown.
    scrollTo(0);
    groups->setVisible(true);
    EXPECT_TRUE(QTest::qWaitFor([&] { return groups->property("contentY").toDouble() > 1000; }));
    scrollTo(0);
    ui->key(Qt::Key_Tab);
    // Ten steps down from the first photo lead to row 40, as four tiles stand in a line here.
    for (int i = 0; i < 10; ++i)
        ui->key(Qt::Key_Down);
    ui->key(Qt::Key_Space);
    EXPECT_EQ(photos.pickedRows(), std::vector{40});
    EXPECT_GT(groups->property("contentY").toDouble(), 1000);
}
