/*
 * Builds small pages in memory and offers a fixture that turns a loaded job into an ExportJob and
 * writes the result to a temporary folder. Tests make elements first, wrap them in a page, export
 * the job and read the saved file back.
 */
#pragma once

#include "exchange/ExportJob.h"
#include "exchange/OutputFile.h"
#include "model/elements/LineElement.h"
#include "session/settings/AppSettings.h"
#include "storage/Database.h"

#include <QTemporaryDir>
#include <gtest/gtest.h>

namespace vardel {

inline ElementPtr line(Point start, Point end, int edgeStyle = 4)
{
    auto line = std::make_shared<LineElement>();
    line->setStart(start);
    line->setEnd(end);
    line->edgeStyle = edgeStyle;
    line->finalizeGeometry();
    return line;
}

inline ElementList rectangle(float left, float top, float width, float height)
{
    // The corners run around the outline, so each line starts where the one before it ends and the
    // last closes it at a.
    const Point a{left, top}, b{left + width, top}, c{left + width, top + height}, d{left, top + height};
    return {line(a, b), line(b, c), line(c, d), line(d, a)};
}

inline DrawingEntity page(const QString &name, ElementList elements)
{
    DrawingEntity page;
    page.id = QUuid::createUuid();
    page.name = name;
    page.elements = std::move(elements);
    page.finalizeForRendering();
    return page;
}

// Exports without a database, for a user with all rights.
class Exporter : public testing::Test
{
protected:
    ExportJob exported(LoadedJob job) { return {std::move(job), store, ExportOptions(settings)}; }
    QString saved(const QByteArray &content, const QString &name)
    {
        EXPECT_TRUE(writeFile(folder.filePath(name), content));
        return folder.filePath(name);
    }

    // Members are built in this order and destroyed in reverse: the database needs the folder's
    // path, and the store needs the database.
    QTemporaryDir folder;
    AppSettings settings;
    Database noDatabase{folder.path()};
    Store store{
        noDatabase,
        std::make_shared<const UserState>(UserState{
            .user = {},
            .company = {},
            .access = Access(
                noDatabase, {},
                {{int(FeatureType::ShareDxf), "e"},
                 {int(FeatureType::SharePdf), "e"},
                 {int(FeatureType::ShareExchange), "e"}},
                {}),
            .edgeStyleSets = {}})};
};

} // namespace vardel
