/*
 * Takes pages from another job into the open one, by way of a dialog that asks for the job, then
 * for matching edge styles, then for the pages. The fixture stores a second job whose style ids
 * belong to a set of its own, so its edges have to be translated. The tests cover copying, moving,
 * a job read from a file and a file that cannot be read. They compare stored records before and
 * after, to show what the dialog may change and when.
 */
#include "ui/templating/OpenPage.h"

#include "exchange/ExportJob.h"
#include "exchange/Exports.h"
#include "exchange/OutputFile.h"
#include "exchange/Packages.h"
#include "model/elements/LineElement.h"
#include "storage/Drawings.h"

using namespace vardel;

namespace {

// Beside the open job one with a page, drawn with the styles of another shop.
class OtherJob : public testing::Test
{
protected:
    OtherJob()
    {
        EdgeStyleSetEntity set;
        EdgeStyle bullnose = *EdgeStyleSetEntity::builtIn().findByName("Bullnose"), odd = bullnose;
        // The ids show up in the names of the dialog's items, such as styleFor7. The pages of this
        // job use 7 alone, so 30 is in the set but on no edge.
        bullnose.styleId = 7;
        odd.styleId = 30;
        odd.name = "Odd";
        set.setStyles({bullnose, odd});
        const QUuid setId = QUuid::createUuid();
        open.company.insert(301, setId, {open.company.companyId}, set.attributes());
        other = addJob("Lake house", setId, 7);
        pageId = drawings::query(open.company.store, other)->front().id;
    }

    // Stores a job with two pages, Bar and Sill, each with a single line in the given edge style,
    // and returns the id of the job.
    QUuid addJob(const QString &name, QUuid stylesId, int edgeStyle)
    {
        const QUuid id = open.add(name, {}, stylesId);
        const JobEntity job = *jobs::get(open.company.store, id);
        for (const char *page : {"Bar", "Sill"}) {
            DrawingEntity drawing;
            drawing.name = page;
            const auto line = std::make_shared<LineElement>(Point(0, 0), Point(100, 0));
            line->edgeStyle = edgeStyle;
            drawing.addElement(line);
            EXPECT_TRUE(drawings::create(open.company.store, job, drawing));
        }
        return id;
    }
    JobContext &job() { return *open.page->session()->job; }
    // Confirms the choice of the job, which leads to the styles, or straight to the pages if both
    // jobs share a style set.
    void choose(const QString &name)
    {
        open.ui().click("menuInsert");
        open.ui().click("insertFromJob");
        open.ui().click("otherJob:" + name);
        open.ui().click("confirm");
    }

    OpenPage open;
    QUuid other, pageId;
};

} // namespace

TEST_F(OtherJob, GivesCopiesOfItsPagesInTheStylesOfThisOne)
{
    auto ui = open.ui();
    const int proposed = job().edgeStyleSet->findByName("Bullnose")->styleId;
    // The open job comes last, because its record may change in the end while the part before it
    // must not; the check with startsWith relies on this order.
    const auto stored = [&] {
        return open.company.attributes(other) + open.company.attributes(pageId)
            + open.company.attributes(job().entity.id);
    };
    const QByteArray before = stored();
    // The first round gives up at the pages, the second goes through. The second must find
    // Bullnose proposed again, though the first had chosen another style.
    for (const char *button : {"cancel", "confirm"}) {
        choose("Lake house");
        EXPECT_EQ(ui.item("styleFor7")->property("currentText"), "Bullnose");
        EXPECT_FALSE(ui.has("styleFor30")) << "none of its edges";
        if (button == std::string("cancel")) { // another style than the one proposed
            ui.click("styleFor7");
            ui.key(Qt::Key_Down);
            ui.key(Qt::Key_Return);
        }
        ui.click("confirm");
        ASSERT_TRUE(ui.item("pickPages"));
        EXPECT_EQ(stored(), before);
        // The pages start out picked, so this click takes Bar out and leaves Sill.
        ui.click("page1"); // not this one
        ui.click(button);
        ASSERT_TRUE(ui.waitGone("pickPages"));
        if (button == std::string("cancel")) {
            EXPECT_EQ(stored(), before);
            EXPECT_TRUE(job().drawings().empty());
        }
    }
    ASSERT_TRUE(QTest::qWaitFor([&] { return job().drawing() != nullptr; }));
    EXPECT_EQ(job().drawings().size(), 1u);
    // Second in its own job, the page is numbered anew as the first of this one.
    EXPECT_EQ(job().drawing()->entity.displayName(), "Sill (P1)");
    // The edge must have the id that this job uses for Bullnose, both in the page shown and in the
    // stored one.
    EXPECT_EQ(job().drawing()->entity.elements[0]->edgeStyle, proposed);
    EXPECT_TRUE(before.startsWith(open.company.attributes(other) + open.company.attributes(pageId)));
    EXPECT_EQ(
        drawings::get(open.company.store, job().drawing()->entity.id)->elements[0]->edgeStyle, proposed);
}

TEST_F(OtherJob, WithTheSameStylesLeadsStraightToItsPagesAndCanLoseThem)
{
    // With the style set of the open job there is nothing to translate, so the dialog skips that
    // step in both directions.
    const QUuid same = addJob("Twin", job().edgeStyleSet->id, 4);
    auto ui = open.ui();
    choose("Twin");
    ui.click("back");
    ASSERT_TRUE(ui.item("searchJobs")) << "past the styles, too";
    EXPECT_FALSE(ui.has("otherJob:Kitchen")) << "the open job";
    ui.click("searchJobs");
    ui.type("lake");
    EXPECT_TRUE(ui.waitGone("otherJob:Twin"));
    EXPECT_FALSE(ui.item("confirm", 50)->isEnabled()) << "a search takes the choice back";
    EXPECT_FALSE(ui.has("noOtherJob"));
    // Added to the text already there, which makes it "lakex" and matches no job.
    ui.type("x");
    EXPECT_TRUE(ui.item("noOtherJob")) << "an empty list says why";
    ui.key(Qt::Key_A, Qt::ControlModifier);
    ui.type("ADA"); // who made them
    ui.click("otherJob:Twin");
    // The second click falls where the next step has its own confirm button. Were it taken, the
    // pages would be brought in before removePages could be chosen.
    QTest::mouseDClick(open.window.get(), Qt::LeftButton, {}, Ui::centre(ui.item("confirm")));
    ui.click("removePages"); // a hasty second tap finishes nothing
    ui.click("confirm");
    ASSERT_TRUE(QTest::qWaitFor([&] { return job().drawings().size() == 2 && job().drawing(); }));
    // With removePages the pages are moved, so their old job has none left.
    EXPECT_EQ(drawings::queryCount(open.company.store, same).value, 0);
}

TEST_F(OtherJob, ComesFromAFileLikewise)
{
    const QString path = open.company.folder.filePath("lake.trovic");
    // The other job is packed into a file first. The dialog then starts at the styles, as the file
    // has already settled which job is meant.
    const ExportJob lake(
        *jobs::load(open.company.store, other), open.company.store, ExportOptions(open.settings));
    ASSERT_TRUE(writeFile(path, jobPackage(lake).content));
    open.page->insertFromJob(path);
    auto ui = open.ui();
    ui.click("styleFor7");
    ui.key(Qt::Key_Down);
    ui.key(Qt::Key_Return);
    // Read before confirming, since the box goes away with this step.
    const QString chosen = ui.item("styleFor7")->property("currentText").toString();
    ui.click("confirm");
    ASSERT_TRUE(ui.item("pickPages"));
    ui.click("confirm");
    ASSERT_TRUE(QTest::qWaitFor([&] { return job().drawings().size() == 2 && job().drawing(); }));
    EXPECT_EQ(job().drawing()->entity.displayName(), "Bar (P1)");
    const int style = job().drawing()->entity.elements[0]->edgeStyle;
    // Compared by name, because the chosen style is known here by its text and not by its id.
    EXPECT_EQ(job().edgeStyleSet->getEdgeStyle(style)->name, chosen);
    EXPECT_NE(chosen, "Bullnose");
}

TEST_F(OtherJob, ThatCannotBeReadIsToldInTheDialog)
{
    open.page->insertFromJob("/nowhere/all.trovic");
    auto ui = open.ui();
    ASSERT_TRUE(ui.item("cancel"));
    // The note is looked up anew at each try, as it may appear, or get its text, only after the
    // file has been tried.
    const auto isTold = [&] {
        const auto *note = ui.item("otherJobNote", 100);
        return note && note->property("text").toString().contains("all.trovic");
    };
    EXPECT_TRUE(QTest::qWaitFor(isTold));
    EXPECT_FALSE(ui.item("confirm", 50)->isEnabled());
    ui.click("cancel");
    EXPECT_TRUE(ui.waitGone("cancel"));
    EXPECT_TRUE(job().drawings().empty());
}
