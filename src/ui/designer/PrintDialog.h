#pragma once

#include "core/Logger.h"
#include "exchange/PrintLabel.h"

#include <QCoro/QCoroTask>
#include <QImage>
#include <QObject>
#include <QVariantMap>
#include <QtQml/qqmlregistration.h>

namespace vardel {

class DesignerPageModel;

// Shows labels and sends them to a printer or into a PDF.
class PrintDialog : public QObject
{
    Q_OBJECT
    QML_NAMED_ELEMENT(PrintDialogModel)
    QML_UNCREATABLE("for one dialog")
    Q_PROPERTY(QStringList printers MEMBER _printers NOTIFY stateChanged) // "Save as PDF" comes last
    Q_PROPERTY(int count READ count CONSTANT) // of labels
    Q_PROPERTY(int shown READ shown WRITE show NOTIFY shownChanged) // label in the preview, from 0
    Q_PROPERTY(QImage preview MEMBER _preview NOTIFY shownChanged)
    Q_PROPERTY(bool isPrinting MEMBER _isPrinting NOTIFY stateChanged)
    Q_PROPERTY(QString error MEMBER _error NOTIFY stateChanged) // why it was not printed
public:
    using Job = std::shared_ptr<const ExportJob>;

    PrintDialog(Job job, PrintLabels labels, PrintSlabLabelSize size, QObject *page);

    int count() const { return int(_labels.size()); }
    int shown() const { return _shown; }
    void show(int label);
    int printedPages() const { return _printedPages; } // of the drawing; 0: nothing was printed
    QString savedFile() const { return _savedFile; } // empty: none
    QString stoppedPrinter() const
    {
        return _stoppedPrinter;
    } // took the labels, but does not print; empty: none

    // What is wrong with a choice such as "2-5, 7": the keys are "warning" and "error".
    Q_INVOKABLE QVariantMap check(const QString &pages) const;
    Q_INVOKABLE void print(const QString &printer, const QString &pages);
    Q_INVOKABLE void saveAs(const QString &pages); // in a PDF where the user says
    void save(const QString &file, const QString &pages);

signals:
    void shownChanged();
    void stateChanged();
    void printed(); // all of it

private:
    void findPrinters();
    PrintLabels chosen(const QString &pages) const;
    void run(const QString &target, const QString &pages, bool isPrinter);

    const Job _job;
    const PrintLabels _labels;
    const PrintSlabLabelSize _size;
    QStringList _printers;
    int _shown = -1;
    QImage _preview;
    bool _isPrinting = false;
    QString _error;
    int _printedPages = 0;
    QString _savedFile, _stoppedPrinter;
};

// What was chosen to be printed; empty: the user changed his mind.
void logPrinting(PrintSlabLabelSize size, const LogProperties &chosen);

// Has a worker read the open job, with the layout as it is shown: slabs that are stored have no ids. False:
// the page has gone, or the user was told what went wrong.
using JobReader = std::function<void(PrintDialog::Job job, QUuid shownLayout)>;
QCoro::Task<bool> readOpenJob(
    DesignerPageModel &page, JobReader read, const char *failureTitle = "Print_FailedToPrint_Title");

// Lets the user print labels of pieces or slabs, see drawingShapeLabels() and slabLabels(). He is told when
// there are none. Answers from how many pages of the job they come; 0: nothing was printed.
QCoro::Task<int> showPrintDialog(
    DesignerPageModel &page, PrintDialog::Job job, PrintLabels labels, PrintSlabLabelSize size);

} // namespace vardel
