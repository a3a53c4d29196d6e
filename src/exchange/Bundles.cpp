/*
 * Builds the zip archives for a whole job and for a single layout by calling the makers of single
 * files and packing what they return. Both entry points fill one Bundle, which gathers the archive
 * and the names of what is missing side by side and gives out both in finish(). A maker that
 * throws costs the archive only its own file. The user's rights are asked here for each kind of
 * file, so an archive may hold less than the job does.
 */
#include "exchange/Bundles.h"

#include "core/Logger.h"
#include "exchange/ExportJob.h"
#include "exchange/ExportNames.h"
#include "exchange/JobPdf.h"
#include "exchange/Manifest.h"
#include "exchange/Packages.h"
#include "exchange/PagePicture.h"
#include "exchange/SlabPages.h"
#include "exchange/Zip.h"
#include "exchange/dxf/PageDxf.h"
#include "exchange/dxf/SawFiles.h"

#include <QSet>

namespace vardel {

namespace {

// Keeps a reference to the job, so it must not outlive it. finish() comes last.
class Bundle
{
public:
    explicit Bundle(const ExportJob &job)
        : _job(job)
        , _name(jobFileName(job.job, job.options.fileNameFormat))
    {
    }

    using Make = ExportedFile (*)(const ExportJob &job, std::size_t index);
    // The path is the place in the archive and also the name reported as missing when the maker
    // throws. What was added before stays in.
    void add(const QString &path, Make make, std::size_t index)
    {
        try {
            ExportedFile file = make(_job, index);
            _zip.add(path, std::move(file.content));
            _missing += file.missing;
        } catch (const std::exception &error) {
            logException("InternalError", path, error);
            _missing << path;
        }
    }

    // The index handed to the maker is the place in job.pages, so it has to count skipped pages
    // too.
    void addPages(const QString &folder, const char *extension, Make make, const QSet<QUuid> *which = nullptr)
    {
        for (std::size_t i = 0; i < _job.pages.size(); ++i) {
            if (!which || which->contains(_job.pages[i].id))
                add(folder + pageFileName(_job.pages[i]) + extension, make, i);
        }
    }

    // The index matters to the manifest alone: 0 for that of the job, the place of the layout for
    // that of a layout.
    void addJob(Make manifest, std::size_t index)
    {
        if (_job.may(FeatureType::ShareExchange))
            add(_name + ".trovic", &jobPackage, 0);
        if (_job.may(FeatureType::SharePdf)) {
            add(_name + ".pdf", &jobPdf, 0);
            add(_name + "_manifest.pdf", manifest, index);
        }
    }

    void addSlabLayouts(std::size_t index)
    {
        if (!_job.may(FeatureType::ShareDxf) || _job.options.isTradeShow)
            return;
        _zip.addFolder("SlabLayouts/");
        // Without slabs both folders are still made, but stay empty.
        if (index >= _job.layouts.size() || _job.layouts[index].slabs.empty()) {
            _zip.addFolder("SlabLayouts_NoDimension/");
            return;
        }
        add("SlabLayouts/" + _name + "-SlabLayouts.pdf", &slabPagesPdf, index);
        addSawFiles(_zip, "SlabLayouts/", _job, _job.layouts[index], false, _missing);
        addSawFiles(_zip, "SlabLayouts_NoDimension/", _job, _job.layouts[index], true, _missing);
    }

    void addFolder(const QString &path) { _zip.addFolder(path); }

    ExportedFile finish()
    {
        _missing.removeDuplicates();
        return {_zip.finish(), _missing};
    }

private:
    const ExportJob &_job;
    const QString _name;
    ZipWriter _zip{ZipWriter::Speed::Fast};
    QStringList _missing;
};

} // namespace

// The newest one that is to be manufactured: the saw shall get no draft.
std::size_t layoutForSaw(const ExportJob &job)
{
    // Layouts run from the newest to the oldest, so the first match is the newest. A job without
    // layouts gives 0 as well, hence addSlabLayouts checks the index against the size.
    const auto chosen = std::ranges::find_if(
        job.layouts, [](const LayoutEntity &layout) { return layout.willManufacturer && layout.hasSlabs(); });
    return chosen == job.layouts.end() ? 0 : std::size_t(chosen - job.layouts.begin());
}

ExportedFile jobZip(const ExportJob &job, std::size_t)
{
    const struct {
        const char *folder, *extension;
        bool isAllowed;
        Bundle::Make make;
    } kinds[]
        = {{"DXFs/", ".dxf", job.may(FeatureType::ShareDxf), &pageDxf},
           {"TROVIP/", ".trovip", job.may(FeatureType::ShareExchange), &pagePackage},
           {"JPEG/", ".jpg", true, &pageJpg},
           {"PDF/", ".pdf", job.may(FeatureType::SharePdf), &pagePdf}};
    Bundle bundle(job);
    for (const auto &kind : kinds) {
        // The folder is made before the right is asked, so the archive has the same four folders
        // for every user.
        bundle.addFolder(kind.folder);
        if (kind.isAllowed)
            bundle.addPages(kind.folder, kind.extension, kind.make);
    }
    bundle.addJob(&jobManifestPdf, 0);
    bundle.addSlabLayouts(layoutForSaw(job));
    return bundle.finish();
}

ExportedFile manufacturingZip(const ExportJob &job, std::size_t layout)
{
    Bundle bundle(job);
    bundle.addJob(&layoutManifestPdf, layout);
    if (job.may(FeatureType::ShareDxf)) {
        // A set, so that a page with pieces on three slabs still gives one DXF file. Pieces on
        // deleted slabs do not count.
        QSet<QUuid> pages; // with pieces on a slab
        for (const auto &slab : job.layouts.at(layout).slabs)
            if (!slab->isDeleted)
                for (const auto &shape : slab->shapes)
                    pages.insert(shape->jobDrawingUuid);
        bundle.addFolder("DXFs/");
        bundle.addPages("DXFs/", ".dxf", &pageDxf, &pages);
    }
    bundle.addSlabLayouts(layout);
    return bundle.finish();
}

} // namespace vardel
