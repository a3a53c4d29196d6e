#pragma once

#include "core/Units.h"
#include "render/AdornmentDisplay.h"
#include "storage/LoadedJob.h"
#include "storage/Store.h"
#include "storage/UserState.h"

#include <QHash>

namespace vardel {

class AppSettings;
struct Adornments;
using AdornmentsPtr = std::shared_ptr<const Adornments>;

// What the settings say about exports, read on the UI thread.
struct ExportOptions {
    explicit ExportOptions(const AppSettings &settings);

    Units units;
    AdornmentAids shown;
    bool showsSummary; // areas and lengths beside the page
    bool showsShapeReference; // which page a piece on a slab comes from
    bool usesPolylines; // for the outlines of pieces in saw files
    int fileNameFormat; // 0 the job's reference, 1 its name, else both
    QString labelText = QStringLiteral("https://vardel.example"); // in the code on labels
    bool isTradeShow = false; // nothing leaves for saws then
};

// A job as all exports see it: a copy for one worker, as it is stored.
struct ExportJob {
    ExportJob(LoadedJob loaded, const Store &store, ExportOptions options);

    JobEntity job;
    std::vector<DrawingEntity> pages; // in order, numbered, ready to be drawn
    std::vector<LayoutEntity> layouts; // the newest first
    std::shared_ptr<const EdgeStyleSetEntity> styles; // never null
    ExportOptions options;
    Store store; // of the user who exports, with the company and its rights
    QStringList unreadable; // names of pages and layouts that are left out

    QString title() const; // for the footers of papers
    bool may(FeatureType right) const { return store.user->access.hasFeature(right); }
    const DrawingEntity *findPage(QUuid id) const; // null: none
    // Its shapes and edges, with their labels as on the screen if wanted. Computed once, since several files
    // of a bundle need them; throws when it fails.
    const Adornments &adornmentsOf(const DrawingEntity &page, bool hasLabels = false) const;

private:
    mutable QHash<std::pair<QUuid, bool>, AdornmentsPtr> _adornments; // with labels or without
};

} // namespace vardel
