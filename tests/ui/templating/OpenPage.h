/*
 * Brings a test to an open templating page: it stores an edge style set and a job that refers to
 * it, starts the discovery of mock devices, opens the job and then the page, and waits until the
 * page model says it is open.
 */
#pragma once

#include "model/entities/EdgeStyleSetEntity.h"
#include "session/DrawingContext.h"
#include "session/JobContext.h"
#include "session/SessionContext.h"
#include "support/Paths.h"
#include "ui/PageWindow.h"
#include "ui/templating/TemplatingPageModel.h"

namespace vardel {

// A stored job on the templating page, with the replayed heads in reach.
class OpenPage : public PageWindow
{
public:
    explicit OpenPage(QSize size = {1600, 1000})
    {
        const QUuid styles = QUuid::createUuid();
        company.insert(301, styles, {company.companyId}, EdgeStyleSetEntity::builtIn().attributes());
        hardware.setupDebugMocks(projectFile("assets/devices"));
        hardware.startDebugMockDiscovery();
        shell.openJob(add("Kitchen", "A-104", styles).toString());

        open("TemplatingPage", size);
        page = ui().item("TemplatingPage")->property("page").value<TemplatingPageModel *>();
        // A fatal assertion cannot be used in a constructor, so after a timeout this goes on with
        // the failure noted.
        EXPECT_TRUE(QTest::qWaitFor([this] { return page->isOpen(); }));
        openedJob = page->session();
    }

    TemplatingPageModel *page = nullptr;
};

} // namespace vardel
