/*
 * Reads the open job, shows its labels in a dialog and prints them or writes them into a PDF. A
 * caller first has readOpenJob() pass the job, with its unstored records put in, to a reader, and
 * then gives the labels made from it to showPrintDialog(). Loading, painting and printing run on
 * workers; after a wait a QPointer tells whether the page or dialog is still there before it is
 * used. Printing and saving meet in PrintDialog::run(), which leaves its results in the dialog for
 * showPrintDialog() to report.
 */
#include "ui/designer/PrintDialog.h"

#include "core/FailureText.h"
#include "core/Logger.h"
#include "core/TextOf.h"
#include "exchange/ExportNames.h"
#include "exchange/LabelPage.h"
#include "exchange/OutputFile.h"
#include "session/BusySession.h"
#include "session/JobContext.h"
#include "session/LayoutContext.h"
#include "session/Services.h"
#include "session/Worker.h"
#include "ui/Shell.h"
#include "ui/designer/DesignerPageModel.h"
#include "ui/designer/FileQuestion.h"
#include "ui/designer/UnstoredRecords.h"

#include <QLibrary>
#include <QPainter>
#include <QPointer>
#include <QPrinter>
#include <QPrinterInfo>
#include <QRegularExpression>

namespace vardel {

namespace {

using Job = PrintDialog::Job;

// Counted from 1, with both ends included.
struct PageRange {
    int first = 0, last = 0;
};

// "2-5, 7"; none for a text that is no list of pages.
std::optional<std::vector<PageRange>> readPages(const QString &text)
{
    // Nine digits at most, so that toInt() cannot overflow: 999999999 still fits into an int.
    static const QRegularExpression range(R"(^\s*(\d{1,9})\s*(?:-\s*(\d{1,9})\s*)?$)");
    std::vector<PageRange> ranges;
    // An empty list, unlike no list, is a valid answer: it stands for all labels.
    if (text.trimmed().isEmpty())
        return ranges;
    for (const QString &part : text.split(',')) {
        const auto match = range.match(part);
        // This also refuses an empty part, as after the comma in "2-5,".
        if (!match.hasMatch())
            return {};
        const int first = match.captured(1).toInt(),
                  last = match.captured(2).isEmpty() ? first : match.captured(2).toInt();
        // Ranges may be typed backwards: "7-3" becomes 3 to 7, and "4" becomes 4 to 4.
        ranges.push_back({std::min(first, last), std::max(first, last)});
    }
    return ranges;
}

QImage paintPreview(Job job, PrintLabel label, PrintSlabLabelSize size)
{
    constexpr double kScale = 2; // for fine screens
    QImage image((labelPageSize(size) * kScale).toSize(), QImage::Format_RGB32);
    image.fill(Qt::white);
    QPainter painter(&image);
    painter.scale(kScale, kScale);
    drawLabel(painter, *job, label, size);
    return image;
}

QStringList findPrinterNames() // the desktop's usual one first
{
    QStringList names = QPrinterInfo::availablePrinterNames();
    // 0 means that it is first already, -1 that there is no usual printer among the names; neither
    // needs a move.
    if (const qsizetype usual = names.indexOf(QPrinterInfo::defaultPrinterName()); usual > 0)
        names.move(usual, 0);
    return names;
}

// What the print service said to the last request from this thread: QPrinter keeps it to itself.
bool isRefused()
{
    // Status codes of IPP up to this one report success, some with a remark. If the function
    // cannot be found, nothing counts as refused.
    constexpr int kLastSuccess = 0x00ff;
    static const auto lastError
        = reinterpret_cast<int (*)()>(QLibrary("cups", 2).resolve("cupsLastError")); // as Qt has loaded it
    return lastError && lastError() > kLastSuccess;
}

// The common printer is 4" wide, so labels of 6 x 4" lie along its roll, unless its own paper lies across.
// Own paper that is a little larger is taken as it is: on any other they may begin late and lose their end.
void setPaper(QPrinter &printer, const QPageSize &label, const QPageSize &own)
{
    // For a label of 6 x 4 inches, along is 4 x 6: the same paper as it leaves a narrow printer.
    const QSizeF inches = label.size(QPageSize::Inch), along = inches.transposed(),
                 paper = own.size(QPageSize::Inch);
    if (inches.width() <= 4 || own.isEquivalentTo(label)) {
        printer.setPageSize(label);
        return;
    }
    // True if the paper is nowhere smaller than the label and at most a third of an inch larger
    // each way. For 4 x 6, paper of 4.1 x 6.2 is kept, while 4.5 x 6 gives way to the exact size.
    const bool isOwn = paper == paper.expandedTo(along).boundedTo(along + QSizeF(1, 1) / 3);
    printer.setPageSize(isOwn ? own : QPageSize(along, QPageSize::Inch, {}, QPageSize::ExactMatch));
    printer.setPageOrientation(QPageLayout::Landscape);
}

struct Outcome {
    QStringList missing = {};
    bool isStopped = false; // the printer, by somebody or by a fault of its own
};

Outcome printLabels(Job job, PrintLabels labels, PrintSlabLabelSize size, QString name)
{
    const QPrinterInfo chosen = QPrinterInfo::printerInfo(name);
    if (chosen.isNull()) // QPrinter would take the usual one
        throw std::runtime_error(textOf("Print_NoPrinter").arg(name).toStdString());
    QPrinter printer(chosen, QPrinter::HighResolution);
    printer.setDocName(job->job.name);
    setPaper(printer, labelPaper(size), chosen.defaultPageSize());
    printer.setFullPage(true);
    // Centres the label on paper that is larger. Sizes are in inches until the resolution turns
    // them into dots: a label of 6 x 4 on paper of 6.2 x 4.1 at 300 dots per inch moves by 30 and
    // 15 dots.
    const QSizeF rim
        = (printer.paperRect(QPrinter::Inch).size() - labelPageSize(size) / 96) / 2 * printer.resolution();
    QPainter painter;
    const QStringList missing = drawLabels(*job, labels, size, printer.resolution(), [&]() -> QPainter & {
        // The first label begins the print job and each later one starts a new page, so no empty
        // page comes before or after them.
        if (!(painter.isActive() ? printer.newPage() : painter.begin(&printer)))
            throw std::runtime_error(textOf("Print_NoPrinter").arg(name).toStdString());
        painter.setTransform(QTransform::fromTranslate(rim.width(), rim.height()));
        return painter;
    });
    if (!painter.end() || printer.printerState() == QPrinter::Error)
        throw std::runtime_error(textOf("Print_NoPrinter").arg(name).toStdString());
    // Must follow the end of painting on this same thread and precede the look at the printer's
    // state, since a further request could replace the answer.
    if (isRefused())
        throw std::runtime_error(textOf("Print_Refused").arg(name).toStdString());
    return {missing, QPrinterInfo::printerInfo(name).state() == QPrinter::Error};
}

Outcome saveLabels(Job job, PrintLabels labels, PrintSlabLabelSize size, QString path)
{
    const ExportedFile file = labelsPdf(*job, labels, size);
    if (const auto written = writeFile(path, file.content); !written)
        throw std::runtime_error(written.message.toStdString());
    return {file.missing};
}

// Beside those of other pieces
const char *fileNameEnding(PrintSlabLabelSize size)
{
    // Indexed by the value of the size, so the order must be that of the enum. The assertion
    // notices a size added at the end, but not a changed order.
    static constexpr const char *kEndings[]
        = {"_countertop_labels.pdf", "_backsplash_labels.pdf", "_remnant_labels.pdf", "_edge_labels.pdf"};
    static_assert(std::size(kEndings) == int(PrintSlabLabelSize::SizeSmallEdge) + 1);
    return kEndings[int(size)];
}

} // namespace

PrintDialog::PrintDialog(Job job, PrintLabels labels, PrintSlabLabelSize size, QObject *page)
    : QObject(page)
    , _job(std::move(job))
    , _labels(std::move(labels))
    , _size(size)
{
    // Differs from the initial -1, so the first preview is painted at once; without labels it does
    // nothing.
    show(0);
    findPrinters();
}

void PrintDialog::findPrinters()
{
    start("find printers", [this]() -> QCoro::Task<> {
        const QPointer self(this);
        const QStringList printers = co_await onWorker(&findPrinterNames);
        if (!self)
            co_return;
        // The entry for a PDF is added even if no printer was found, so the list is not empty once
        // the search is over.
        _printers = printers + QStringList{textOf("Print_SaveAsPdf")};
        emit stateChanged();
    });
}

void PrintDialog::show(int label)
{
    if (label < 0 || label >= count() || label == _shown)
        return;
    _shown = label;
    // Announces the new number at once; the former preview stays until the worker has painted the
    // next.
    emit shownChanged();
    start("preview of a label", [this, label]() -> QCoro::Task<> {
        const QPointer self(this);
        const Job job = _job;
        const PrintLabel drawn = _labels[std::size_t(label)];
        const QImage image = co_await onWorker(&paintPreview, job, drawn, _size);
        // The user may have moved on meanwhile. Only the picture of the label now shown is taken,
        // whatever the order in which the workers finish.
        if (!self || label != _shown)
            co_return;
        _preview = image;
        emit shownChanged();
    });
}

// Empty if all is well. With 5 labels, "2-4" passes, "4-9" gives a warning as 4 and 5 would still
// be printed, and "8-9" gives an error as nothing is left.
QVariantMap PrintDialog::check(const QString &pages) const
{
    const auto ranges = readPages(pages);
    if (!ranges)
        return {{"error", textOf("Print_UnreadablePages_Message")}};
    const auto exists = [this](int page) { return page >= 1 && page <= count(); };
    // The ends suffice, because readPages() has put them in order and what lies between two
    // existing pages exists too.
    if (ranges->empty() || std::ranges::all_of(*ranges, [&](const PageRange &range) {
            return exists(range.first) && exists(range.last);
        }))
        return {};
    if (chosen(pages).empty())
        return {{"error", textOf("Print_PageRangeNotPresent_Message")}};
    return {{"warning", textOf("Print_InvalidPageRange_Message")}};
}

// Labels in the order typed, so "3, 1" prints the third first, and "1-2, 2" prints the second
// twice. An unreadable text counts as empty here and yields all labels; check() is what tells the
// two apart.
PrintLabels PrintDialog::chosen(const QString &pages) const
{
    const auto ranges = readPages(pages).value_or(std::vector<PageRange>());
    if (ranges.empty())
        return _labels;
    PrintLabels labels;
    for (const PageRange &range : ranges)
        for (int page = std::max(1, range.first); page <= std::min(count(), range.last); ++page)
            labels.push_back(_labels[std::size_t(page - 1)]);
    return labels;
}

void PrintDialog::print(const QString &printer, const QString &pages)
{
    run(printer, pages, true);
}

void PrintDialog::saveAs(const QString &pages)
{
    start("save labels", [this, pages]() -> QCoro::Task<> {
        const QPointer self(this);
        const QStringList suffixes{"pdf"};
        const QString name = jobFileName(_job->job, _job->options.fileNameFormat) + fileNameEnding(_size),
                      none;
        Dialogs &dialogs = Shell::instance()->dialogs;
        const QStringList files
            = co_await askForFiles(dialogs, FileQuestion::SaveFile, suffixes, name, none, this);
        if (self && !files.isEmpty())
            save(files.front(), pages);
    });
}

void PrintDialog::save(const QString &file, const QString &pages)
{
    run(file, pages, false);
}

void PrintDialog::run(const QString &target, const QString &pages, bool isPrinter)
{
    // One run at a time; a second request is dropped, not queued.
    if (_isPrinting)
        return;
    _isPrinting = true;
    _error.clear();
    emit stateChanged();
    // The labels are fixed here, before the first wait, so the ones counted at the end are the
    // ones that were sent.
    start("print labels", [this, target, isPrinter, labels = chosen(pages)]() -> QCoro::Task<> {
        const QPointer self(this);
        const Job job = _job;
        QString error;
        Outcome outcome;
        try {
            // Both functions must keep the same signature for this choice. They report failure by
            // throwing, which leaves the outcome empty.
            outcome = co_await onWorker(isPrinter ? &printLabels : &saveLabels, job, labels, _size, target);
        } catch (const std::exception &failure) {
            error = failureText(failure);
        }
        if (!self)
            co_return;
        // Something missing counts as an error although the rest has gone out: the dialog shows
        // what it was, and printed() is not emitted.
        if (!outcome.missing.isEmpty())
            error = textOf("Print_Missing").arg(outcome.missing.join(", "));
        _isPrinting = false;
        _error = error;
        emit stateChanged();
        if (!error.isEmpty())
            co_return;
        // Labels of one drawing count once: five labels from two drawings make 2 pages.
        QSet<const DrawingEntity *> pages;
        for (const PrintLabel &label : labels)
            pages.insert(label.drawing);
        _printedPages = int(pages.size());
        if (!isPrinter)
            _savedFile = target;
        else if (outcome.isStopped)
            _stoppedPrinter = target;
        // Comes last, so that whoever hears it can already read the pages, the file and the
        // stopped printer.
        emit printed();
    });
}

void logPrinting(PrintSlabLabelSize size, const LogProperties &chosen)
{
    // In the order of the enum, like the endings of the file names.
    static constexpr const char *sizes[] = {"Size4x6", "Size3x4", "Size3x4Remnant", "SizeSmallEdge"};
    static_assert(std::size(sizes) == int(PrintSlabLabelSize::SizeSmallEdge) + 1);
    const LogProperties print{{"Print", "Label"}, {"Size", sizes[int(size)]}};
    if (chosen.isEmpty())
        logEvent("Layout.Share", {}, print + LogProperties{{"Canceled", {}}});
    else
        logEvent("Layout.Share", print, LogProperties{{"Selected", {}}} + chosen);
}

// Runs on a worker, and so does the reader it calls. The last of the unstored layouts has to be
// the shown one, as readOpenJob() arranges, for its id is passed on.
static void readJob(Store store, QUuid id, UnstoredRecords unstored, ExportOptions options, JobReader read)
{
    Response<LoadedJob> loaded = SessionContext::loadJob(store, id);
    if (!loaded)
        throw std::runtime_error(loaded.message.toStdString());
    unstored.putInto(*loaded);
    const QUuid shownLayout = unstored.layouts.back()->id;
    read(std::make_shared<const ExportJob>(std::move(*loaded), store, std::move(options)), shownLayout);
}

QCoro::Task<bool> readOpenJob(DesignerPageModel &shown, JobReader read, const char *failureTitle)
{
    // The store, the id and the options are taken before the first wait, so that the worker needs
    // nothing from the page.
    const QPointer page(&shown);
    const Store store = page->services().store;
    const QUuid id = page->session()->job->entity.id;
    const ExportOptions options = Shell::instance()->exportOptions();
    try {
        const BusySession busy(*page->session());
        UnstoredRecords unstored = co_await unstoredRecords(page->session());
        if (!page)
            co_return false;
        // Added last, since readJob() takes the last layout for the shown one.
        unstored.layouts.push_back(
            std::make_shared<const LayoutEntity>(page->session()->job->layouts().active()->entity));
        co_await onWorker(&readJob, store, id, unstored, options, read);
    } catch (const std::exception &failure) {
        if (page)
            page->toasts()->error(textOf(failureTitle), failureText(failure));
        co_return false;
    }
    co_return !page.isNull();
}

QCoro::Task<int> showPrintDialog(
    DesignerPageModel &page, PrintDialog::Job job, PrintLabels labels, PrintSlabLabelSize size)
{
    if (labels.empty()) {
        const PromptText text(
            textOf("Print_NoLabels_Title"), textOf("Print_NoLabels_Message"), textOf("Button_OK"));
        co_await page.prompt(text);
        co_return 0;
    }
    // A child of the page, so it goes when the page goes. An empty pointer after the wait
    // therefore also means that the page must not be touched.
    const QPointer dialog(new PrintDialog(std::move(job), std::move(labels), size, &page));
    co_await page.showDialog("PrintDialog", *dialog);
    if (!dialog)
        co_return 0;
    // Otherwise it would stay as long as the page. Its results can still be read below, as it is
    // deleted only once control is back in the event loop.
    dialog->deleteLater();
    if (!dialog->savedFile().isEmpty())
        page.toasts()->fileSaved(textOf("Print_Saved"), dialog->savedFile());
    if (!dialog->stoppedPrinter().isEmpty())
        page.toasts()->warning(
            textOf("Print_Stopped").arg(dialog->stoppedPrinter()), textOf("Print_StoppedHelp"));
    const int pages = dialog->printedPages();
    co_return pages;
}

} // namespace vardel
