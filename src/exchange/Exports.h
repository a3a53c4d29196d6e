#pragma once

#include "model/bootstrap/Permission.h"
#include "storage/Response.h"

#include <QStringList>
#include <QUuid>
#include <optional>
#include <span>

namespace vardel {

class DrawingEntity;
struct ExportJob;
class JobEntity;
class LayoutEntity;

// A finished file, and what could not be put into it.
struct ExportedFile {
    ExportedFile(QByteArray content, QStringList missing = {})
        : content(std::move(content))
        , missing(std::move(missing))
    {
    }
    QByteArray content;
    QStringList missing; // as the user calls it
};

// A file that can be made from a job. The names are those of the actions that offer it.
struct Export {
    bool hasSlabs() const { return subject == Layout || offer.holdsSlabs; }

    enum Subject { Page, Job, Layout };

    const char *name;
    Subject subject;
    std::optional<FeatureType> right; // of the user; none: everybody's
    const char *fileName; // "%1_%2.dxf": what the job's exports begin with, and the name of the page
    ExportedFile (*make)(const ExportJob &job, std::size_t index); // of the page or layout; throws
    struct Offer { // how it is offered
        // When the user picks pages first: the text that asks. Of a page's export each becomes a file.
        const char *pickPages = nullptr;
        // Why there would be nothing in the file of these pages or this layout: a text; null when there is
        const char *(*whyNothing)(const ExportJob &job, std::size_t layout) = nullptr;
        bool asksAboutIssues = false; // that the layout has
        bool holdsSlabs = false; // of the layout for the saw, in a file of the whole job
        bool isSilent = false; // as long as all goes well
        const char *eventArea = nullptr, *event = nullptr; // that is logged
    } offer = {};
};

std::span<const Export> exports();
const Export *findExport(const QString &name); // null: none
QString suggestedFileName(
    const Export &which, const JobEntity &job, int fileNameFormat, const DrawingEntity *page = nullptr);

// What whoever cuts by a layout has to know first: pieces overlap, or their pages were changed or deleted
// since they were laid on its slabs. Empty when all is well. Blocks: for workers.
QString slabProblems(const ExportJob &job, const LayoutEntity &layout);
QString slabProblems(const Export &which, const ExportJob &job, QUuid layout); // of the slabs in it
QString overlapsIn(const LayoutEntity &layout); // only those, and on any thread

// Makes the file and writes it; an old one stays until the new one is whole. Answers what is missing in it.
// Blocks: for workers.
Response<QStringList> saveExport(
    const Export &which, const ExportJob &job, QUuid pageOrLayout, const QString &path);

} // namespace vardel
