#include "app/Program.h"

#include "model/elements/Element.h"
#include "model/entities/DrawingEntity.h"
#include "storage/Jobs.h"
#include "storage/LoadedJob.h"

namespace vardel {

// The road that everything else is built on: from signing in to a measured line that is still there tomorrow.
class Road : public Program, public testing::WithParamInterface<const char *>
{
protected:
    bool isTouch() const { return GetParam() == std::string_view("touch"); }
    void press(const QString &name) { isTouch() ? ui->tap(name) : ui->click(name); }

    // The pages of the job as they are stored.
    std::vector<DrawingEntity> stored()
    {
        const Store &store = app->shell().services.store;
        const auto jobs = jobs::summaries(store, {.text = "Kitchen job"});
        EXPECT_EQ(jobs->size(), 1u);
        auto job = jobs::load(store, jobs->at(0).id);
        EXPECT_TRUE(job) << qPrintable(job.message);
        // The job learns its new pages when it is left; until then they come last.
        const auto placeOf = [&](const DrawingEntity &page) {
            const auto place = job->job.drawingSequence.indexOf(page.id);
            return place < 0 ? job->job.drawingSequence.size() : place;
        };
        std::ranges::stable_sort(job->drawings, {}, placeOf);
        return std::move(job->drawings);
    }
    static long lines(const DrawingEntity &page)
    {
        return std::ranges::count_if(page.elements, [](const auto &element) { return !element->isDeleted; });
    }
    // Storing goes on in the background.
    bool waitForPage(long lineCount, std::size_t pointCount)
    {
        return QTest::qWaitFor(
            [&] {
                const auto pages = stored();
                return pages.size() == 2 && lines(pages[1]) == lineCount
                    && pages[1].capturedPoints.size() == pointCount;
            },
            5000);
    }
};

TEST_P(Road, FromSigningInToALineThatIsThereTomorrow)
{
    launch(true);
    signIn();
    ASSERT_TRUE(isHome());
    press("newJob");
    ASSERT_TRUE(ui->item("jobName"));
    press("jobName");
    ui->type("Kitchen job");
    press("confirm");
    ASSERT_TRUE(isOn("templating") && ui->waitGone("jobName"));

    press("menuLaser");
    press("laser0");
    ASSERT_TRUE(QTest::qWaitFor([&] {
        auto *state = ui->item("laserState", 100);
        return state && state->property("text").toString().contains("Pelmar");
    }));
    press("menuInsert");
    press("insertLevelledPage");
    ASSERT_TRUE(ui->item("commandCancel")) << "line capture starts by itself";

    press("canvas"); // the head measures where it points, wherever the tap was
    ASSERT_TRUE(waitForPage(0, 1));
    press("canvas");
    ASSERT_TRUE(waitForPage(1, 3)) << "two points, and the first one of the next line";
    const Point start = stored()[1].elements[0]->start(), end = stored()[1].elements[0]->end();
    EXPECT_NEAR(start.x, 95.63, 0.01);
    EXPECT_NEAR(start.y, 176.00, 0.01);
    EXPECT_NEAR(end.x, -104.61, 0.01);
    EXPECT_NEAR(end.y, 170.82, 0.01);

    press("undo"); // the line, and with it the point that the next one had begun with
    ASSERT_TRUE(waitForPage(0, 1));
    press("redo");
    ASSERT_TRUE(waitForPage(1, 3));

    press("home");
    ASSERT_TRUE(isHome());
    EXPECT_EQ(stored()[1].capturedPoints.size(), 2u);
    emit app->shell().quit();

    launch(true);
    signIn();
    ASSERT_TRUE(isHome());
    press("job:Kitchen job");
    ASSERT_TRUE(isOn("templating"));
    press("pageSelector");
    press("page2");
    ASSERT_TRUE(QTest::qWaitFor([&] { return ui->item("pageSelector")->property("text") == "Page 2"; }));
    const auto pages = stored();
    ASSERT_EQ(pages.size(), 2u);
    EXPECT_EQ(lines(pages[1]), 1);
    EXPECT_EQ(pages[1].capturedPoints.size(), 2u);
}

// Then the page goes on while the window still asks whether it may close.
TEST_F(Program, EndsAlsoWhenAllOfTheOpenJobIsStoredAtOnce)
{
    launch();
    signIn();
    ASSERT_TRUE(hasJobs());
    Shell &shell = app->shell();
    shell.openJob(jobs::summaries(shell.services.store)->front().id.toString());
    ASSERT_TRUE(QTest::qWaitFor([&] { return shell.session != nullptr; }));
    QObject::disconnect(&shell, &Shell::leaving, nullptr, nullptr); // which would ask the page
    QObject::connect(&shell, &Shell::leaving, [&] {
        shell.session.reset();
        emit shell.quit();
    });
    app->window()->close();
    EXPECT_TRUE(QTest::qWaitFor([&] { return !app->window()->isVisible(); }));
}

INSTANTIATE_TEST_SUITE_P(By, Road, testing::Values("touch", "mouse"), [](const auto &info) {
    return std::string(info.param);
});

} // namespace vardel
