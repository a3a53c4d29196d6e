#include "ui/photos/PhotosWindow.h"

#include "session/DesignCommand.h"

using namespace vardel;

TEST(PhotosPage, ListsPhotosInEachOrder)
{
    PhotosWindow open({{"b 10", "Kitchen"}, {"a", "Sill"}, {"b 9", "Kitchen"}, {"c"}});
    auto &settings = open.settings.photo;
    const struct {
        SortPhotosBy order;
        bool isGrouped;
        QStringList names;
    } cases[] = {
        {SortPhotosBy::Ascending, false, {"a", "b 9", "b 10", "c"}},
        {SortPhotosBy::Descending, false, {"c", "b 10", "b 9", "a"}},
        {SortPhotosBy::DateCreatedAscending, false, {"b 10", "a", "b 9", "c"}},
        {SortPhotosBy::LastModifiedDescending, false, {"c", "b 9", "a", "b 10"}},
        {SortPhotosBy::Ascending, true, {"c", "b 9", "b 10", "a"}}, // General, Kitchen, Sill
        {SortPhotosBy::Descending, true, {"a", "b 9", "b 10", "c"}}, // only the pages turn
        {SortPhotosBy::DateCreatedDescending, true, {"c", "b 9", "b 10", "a"}},
    };
    open.page->photos()->choose(1); // b 9 stays selected
    ASSERT_EQ(open.selected(), QStringList("b 9"));
    for (const auto &[order, isGrouped, names] : cases) {
        settings.set("SortPhotosBy", order);
        settings.set("GroupPhotosBy", int(isGrouped));
        EXPECT_EQ(open.shown(), names) << int(order) << isGrouped;
        EXPECT_EQ(open.selected(), QStringList("b 9"));
    }
}

// What was typed is stored by itself, whatever one does next.
TEST(PhotosPage, TextsAreStoredWithTheirPhoto)
{
    PhotosWindow open({{"a"}, {"b", "Kitchen"}});
    Ui ui = open.ui();
    ui.click("photoName");
    ui.key(Qt::Key_A, Qt::ControlModifier);
    ui.type("Sink");
    ui.click("photoNotes");
    ui.type("15 mm gap");
    ui.click("page1"); // b: Sink comes last now
    EXPECT_EQ(open.selected(), QStringList("b"));
    EXPECT_EQ(open.stored("Sink").description, "15 mm gap");

    ui.click("photoNotes");
    ui.type("Half a no");
    ui.click("home");
    ASSERT_TRUE(QTest::qWaitFor([&] { return open.shell.page() == "home"; }));
    EXPECT_EQ(open.stored("b").description, "Half a no");
}

TEST(PhotosPage, SeveralPhotosKeepWhatOneDoesNotChange)
{
    PhotosWindow open({{"a", "Kitchen"}, {"b"}, {"c"}});
    Ui ui = open.ui();
    ui.click("severalPhotos");
    ui.click("page2"); // with a, which was selected
    EXPECT_EQ(open.selected(), QStringList({"a", "b"}));
    ui.click("photoNotes");
    ui.type("Old top");
    ui.click("severalPhotos");
    EXPECT_EQ(open.selected(), QStringList("a")) << "one is left";
    const PhotoEntity a = open.stored("a"), b = open.stored("b");
    EXPECT_EQ(a.description, "Old top");
    EXPECT_EQ(b.description, "Old top");
    EXPECT_FALSE(a.assignedDrawing.isNull());
    EXPECT_TRUE(b.assignedDrawing.isNull());
    EXPECT_EQ(open.stored("c").description, "");

    // A name that is emptied stays, notes go.
    ui.click("photoName");
    ui.key(Qt::Key_A, Qt::ControlModifier);
    ui.key(Qt::Key_Delete);
    ui.click("photoNotes");
    ui.key(Qt::Key_A, Qt::ControlModifier);
    ui.key(Qt::Key_Delete);
    ui.click("page2");
    EXPECT_EQ(open.stored("a").description, "");
}

TEST(PhotosPage, AfterADeletionOneGoesOnWithThePhotoThatOneHad)
{
    PhotosWindow open({{"a"}, {"b"}, {"c"}});
    Ui ui = open.ui();
    const auto remove = [&](const char *tile) {
        ui.click("deletePhotos");
        ui.clickIn("pickPages", tile);
        ui.click("confirm");
        ASSERT_TRUE(ui.waitGone("pickPages"));
        ui.click("confirm");
        ASSERT_TRUE(ui.waitGone("confirm"));
        ASSERT_TRUE(QTest::qWaitFor([&] { return open.page->running()->type() == "PhotosCommand"; }));
    };
    open.page->photos()->choose(1);
    remove("page1");
    EXPECT_EQ(open.selected(), QStringList("b"));
    remove("page1");
    EXPECT_EQ(open.selected(), QStringList("c")) << "else with the first";
}

TEST(PhotosPage, AJobWithoutPhotosSaysWhatComesNext)
{
    PhotosWindow open({});
    Ui ui = open.ui();
    EXPECT_TRUE(ui.item("noPhotos"));
    const auto isOn
        = [&](const char *name) { return static_cast<PageAction *>(open.page->action(name))->isEnabled(); };
    EXPECT_TRUE(isOn("importPhotos") && isOn("capturePhotos"));
    EXPECT_FALSE(isOn("markUp") || isOn("deletePhotos"));
    EXPECT_FALSE(open.page->canSync());
    ui.key(Qt::Key_Escape);
    EXPECT_EQ(open.page->running()->type(), "PhotosCommand");

    ui.click("importPhotos");
    ASSERT_TRUE(open.waitForFileQuestion());
    const auto isInUse
        = [&](const char *name) { return static_cast<PageAction *>(open.page->action(name))->isChecked(); };
    EXPECT_TRUE(isInUse("importPhotos"));
    EXPECT_FALSE(isInUse("markUp"));
    EXPECT_FALSE(ui.has("sortPhotos"));
    ui.key(Qt::Key_Escape);
    EXPECT_TRUE(ui.item("sortPhotos"));
}
