#include "ui/templating/OpenPage.h"
#include "ui/templating/RefusingPrinter.h"

#include "core/TextOf.h"
#include "model/elements/LineElement.h"
#include "ui/designer/PagePicker.h"
#include "ui/designer/PrintDialog.h"

#include <QFile>

using namespace vardel;

namespace {

// Adds one closed rectangle of 120 by 60 whose upper or lower side lies at y. The modulo joins the
// last corner to the first; tops added at 0, 100 and 200 keep a gap of 40 and so count as three
// pieces.
void addTop(DrawingEntity &page, float y)
{
    const Point corners[] = {{0, y}, {120, y}, {120, y + 60}, {0, y + 60}};
    for (int i = 0; i < 4; ++i) {
        const auto line = std::make_shared<LineElement>(corners[i], corners[(i + 1) % 4]);
        line->edgeStyle = 4;
        page.addElement(line);
    }
}

} // namespace

TEST(PrintDialog, ShowsTheLabelsAndWritesThoseThatWereChosen)
{
    OpenPage open;
    auto ui = open.ui();
    JobContext &job = *open.page->session()->job;
    ui.click("menuPrint");
    ui.click("printCountertopLabels");
    ui.click("confirm"); // there is nothing to print
    ASSERT_TRUE(ui.waitGone("confirm"));

    const auto page = job.createBlankDrawing();
    for (const float y : {0.f, 100.f, 200.f})
        addTop(page->entity, y);
    page->save();
    ui.click("menuPrint");
    ui.click("printCountertopLabels");
    ASSERT_TRUE(ui.item("printPages"));
    PrintDialog &printing = *open.page->findChild<PrintDialog *>();
    EXPECT_EQ(printing.count(), 3);
    EXPECT_TRUE(QTest::qWaitFor([&] { return !printing.property("preview").value<QImage>().isNull(); }));
    ui.click("nextLabel");
    EXPECT_EQ(printing.shown(), 1);

    // The first key of what check() returns names the kind of problem, and an empty map means
    // none. With three labels, "2-5" still finds 2 and 3 and is a warning, while "7-9" finds
    // nothing and is an error.
    const std::tuple<const char *, const char *, int> cases[]
        = {{"", "", 3}, {"2-5", "warning", 2}, {"7-9", "error", 0}, {"1, 3", "", 2}, {"two", "error", 0}};
    for (const auto &[pages, problem, labels] : cases) {
        const QVariantMap found = printing.check(pages);
        EXPECT_EQ(found.isEmpty() ? QString() : found.firstKey(), problem) << pages;
    }
    // The folder does not exist, so writing fails. The error arrives later, and the dialog has to
    // stay open with it.
    printing.save("/nowhere/labels.pdf", {});
    EXPECT_TRUE(QTest::qWaitFor([&] { return !printing.property("error").toString().isEmpty(); }));
    EXPECT_TRUE(ui.has("printPages")) << "it was not printed";

    const QString file = open.company.folder.filePath("labels.pdf");
    // A range typed backwards counts like "2-5": labels 2 and 3 exist, hence the two pages in the
    // PDF's page count below.
    ui.item("printPages")->setProperty("text", "5-2");
    ui.click("confirm"); // without a printer: the PDF is chosen, in a dialog over this one
    FileQuestion *question = open.waitForFileQuestion();
    ASSERT_TRUE(question);
    question->choose({QUrl::fromLocalFile(file)});
    EXPECT_TRUE(ui.waitGone("printPages"));
    QFile pdf(file);
    ASSERT_TRUE(pdf.open(QFile::ReadOnly));
    EXPECT_TRUE(pdf.readAll().contains("/Count 2"));
    EXPECT_TRUE(QTest::qWaitFor([&] { return open.page->toasts()->rowCount() > 0; })) << "where it is";

    // Where pieces lie on several pages, the user says on which.
    job.createBlankDrawing();
    const auto second = job.createBlankDrawing();
    addTop(second->entity, 0);
    second->save();
    ui.click("menuPrint");
    ui.click("printCountertopLabels");
    ASSERT_TRUE(ui.item("pickPages"));
    // The job has three pages by now, but the blank one has no pieces and is not offered.
    EXPECT_EQ(ui.item("pickPages")->property("model").value<PagePicker *>()->count(), 2);
    ui.click("confirm");
    ASSERT_TRUE(ui.item("printPages"));
    // Both offered pages were left chosen: three labels from the first and one from the last.
    EXPECT_EQ(open.page->findChild<PrintDialog *>()->count(), 4);
    ui.click("cancel");
    ASSERT_TRUE(ui.waitGone("printPages"));

    ui.click("menuPrint");
    ui.click("printBacksplashLabels");
    ASSERT_TRUE(ui.item("question"));
    EXPECT_EQ(ui.item("question")->property("text"), textOf("Print_NoLabels_Message"));
}

TEST(PrintDialog, TellsWhatWasNotPrintedAndStays)
{
    // Declared before the page, so that it listens before the page exists and is destroyed after
    // it.
    RefusingPrinter service;
    OpenPage open;
    auto ui = open.ui();
    const auto page = open.page->session()->job->createBlankDrawing();
    addTop(page->entity, 0);
    page->save();
    ui.click("menuPrint");
    ui.click("printCountertopLabels");
    ASSERT_TRUE(ui.item("printPages"));
    PrintDialog &printing = *open.page->findChild<PrintDialog *>();
    // Starts a print and reads the error after isPrinting has fallen back to false; read at once,
    // it could be that of the print before.
    const auto errorOf = [&](const char *printer) {
        printing.print(printer, {});
        EXPECT_TRUE(QTest::qWaitFor([&] { return !printing.property("isPrinting").toBool(); }));
        return printing.property("error").toString();
    };
    EXPECT_EQ(errorOf("Upstairs"), textOf("Print_Refused").arg("Upstairs"));
    EXPECT_EQ(errorOf("Removed"), textOf("Print_NoPrinter").arg("Removed"));
    ASSERT_EQ(service.refusedJobs.size(), 1) << "nothing comes out elsewhere";
    EXPECT_TRUE(service.refusedJobs[0].contains("4x6in")) << "the label lies along a roll of 4 inches";
    // Sizes are in points, 72 to the inch, so 4 by 6 inches are 288 by 432. A paper slightly
    // larger (296 by 452) or the same one turned (432 by 288) is used as it is; one too short
    // (360) or half an inch too long (468) is passed over for the named size.
    const std::pair<const char *, const char *> papers[]
        = {{"296 452", "Own"}, {"432 288", "Own"}, {"288 360", "4x6in"}, {"288 468", "4x6in"}};
    for (const auto &[own, used] : papers) {
        service.ownPaper = own;
        errorOf("Upstairs");
        EXPECT_TRUE(service.refusedJobs.back().contains(used)) << own;
    }
    EXPECT_TRUE(ui.has("printPages"));
    EXPECT_EQ(printing.printedPages(), 0);
}
