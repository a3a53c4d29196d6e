/*
 * Provides a complete job in memory, with pages read from JSON, built-in edge styles and the
 * options an export needs. A test may change the loaded job or the options and then calls job() to
 * get what the exports work on. The store lies on a database in a temporary folder that lives as
 * long as the object.
 */
#pragma once

#include "core/JsonText.h"
#include "exchange/PrintLabel.h"
#include "model/elements/ElementJson.h"
#include "session/settings/AppSettings.h"
#include "storage/Database.h"

#include <QTemporaryDir>
#include <gtest/gtest.h>
#include <nlohmann/json.hpp>

namespace vardel {

// A job with the page of an L-shaped top that has a seam, rounded corners and a sink, and with a page of a
// splash and an island. A user without company looks at it.
class Kitchen
{
public:
    Kitchen()
    {
        loaded.job.name = "Miller kitchen";
        loaded.job.reference = "A-104";
        loaded.edgeStyles = std::make_shared<EdgeStyleSetEntity>(EdgeStyleSetEntity::builtIn());
        // Both legs are 65 deep: 260 - 195 across the top and 65 - 0 down the side. The arc rounds
        // the inner corner with radius 7.6 around (72.6, 187.4), so it meets its neighbours at
        // 187.4 + 7.6 = 195 and 72.6 - 7.6 = 65.
        addPage("Kitchen", R"([
            {"type":"Line","edgeStyle":2,"start":{"x":0,"y":0},"end":{"x":0,"y":260}},
            {"type":"Line","edgeStyle":2,"start":{"x":0,"y":260},"end":{"x":239,"y":260}},
            {"type":"Line","edgeStyle":4,"start":{"x":239,"y":260},"end":{"x":239,"y":195}},
            {"type":"Line","edgeStyle":4,"start":{"x":239,"y":195},"end":{"x":72.6,"y":195}},
            {"type":"Arc","edgeStyle":4,"origin":{"x":72.6,"y":187.4},"radius":7.6,
             "angleStart":1.5707963,"angleEnd":3.1415927,"start":{"x":72.6,"y":195},"end":{"x":65,"y":187.4}},
            {"type":"Line","edgeStyle":4,"start":{"x":65,"y":187.4},"end":{"x":65,"y":0}},
            {"type":"Line","edgeStyle":4,"start":{"x":65,"y":0},"end":{"x":0,"y":0}},
            {"type":"Text","edgeStyle":12,"text":"Bar\r\ntop","textFontSize":5,"start":{"x":20,"y":120}}])");
        addPage("Island", R"([
            {"type":"Line","edgeStyle":4,"start":{"x":10,"y":10},"end":{"x":190,"y":10}},
            {"type":"Line","edgeStyle":4,"start":{"x":190,"y":10},"end":{"x":190,"y":100}},
            {"type":"Line","edgeStyle":4,"start":{"x":190,"y":100},"end":{"x":10,"y":100}},
            {"type":"Line","edgeStyle":4,"start":{"x":10,"y":100},"end":{"x":10,"y":10}},
            {"type":"Line","edgeStyle":1,"start":{"x":10,"y":120},"end":{"x":150,"y":120}},
            {"type":"Line","edgeStyle":4,"start":{"x":150,"y":120},"end":{"x":150,"y":130}},
            {"type":"Line","edgeStyle":4,"start":{"x":150,"y":130},"end":{"x":10,"y":130}},
            {"type":"Line","edgeStyle":4,"start":{"x":10,"y":130},"end":{"x":10,"y":120}}])");
    }

    // Enters the page's new id in the job's sequence as well, so list and order agree. Use the
    // returned reference before adding another page, since a growing list may move its entries.
    DrawingEntity &addPage(const QString &name, const QByteArray &elements)
    {
        DrawingEntity &page = loaded.drawings.emplace_back();
        page.id = QUuid::createUuid();
        page.name = name;
        page.elements = readElements(parseJson(elements));
        loaded.job.drawingSequence << page.id;
        return page;
    }

    ExportJob job() const { return ExportJob(loaded, store, options); }

    LoadedJob loaded;
    // The order matters: db opens in the folder, store refers to db, and options are made from
    // settings.
    QTemporaryDir folder;
    Database db{folder.path()};
    Store store{db};
    AppSettings settings;
    ExportOptions options{settings};
};

} // namespace vardel
