#pragma once

#include "cloud/Cloud.h"
#include "commands/CommandTable.h"
#include "hardware/HardwareManager.h"
#include "model/entities/EdgeStyleSetEntity.h"
#include "session/DrawingContext.h"
#include "session/JobContext.h"
#include "session/Services.h"
#include "session/SessionContext.h"
#include "session/settings/AppSettings.h"
#include "session/settings/UserSettings.h"
#include "storage/Jobs.h"
#include "storage/StoredCompany.h"
#include "support/Ui.h"
#include "ui/Shell.h"
#include "ui/Ui.h"
#include "ui/templating/TemplatingPageModel.h"

#include <QQmlComponent>
#include <QQmlEngine>

namespace vardel {

// A stored job on the templating page, in a window of its own, with the replayed heads in reach.
class OpenPage
{
public:
    explicit OpenPage(QSize size = {1600, 1000})
    {
        const QUuid styles = QUuid::createUuid();
        company.insert(301, styles, {company.companyId}, EdgeStyleSetEntity::builtIn().attributes());
        JobEntity job;
        job.name = "Kitchen";
        job.reference = "A-104";
        job.jobStatusId = 1;
        job.edgeStyleSetId = styles;
        EXPECT_TRUE(jobs::create(company.store, job));
        hardware.setupDebugMocks(SOURCE_DIR "/assets/devices");
        hardware.startDebugMockDiscovery();
        shell.openJob(job.id.toString());

        prepareEngine(engine);
        QQmlComponent component(&engine);
        component.setData(
            "import QtQuick; import Vardel.Ui; AppWindow { visible: true;"
            "TemplatingPage { objectName: 'templatingPage'; anchors.fill: parent; focus: true } }",
            {});
        window.reset(qobject_cast<QQuickWindow *>(component.create()));
        if (!window)
            throw std::runtime_error(component.errorString().toStdString());
        window->resize(size);
        window->requestActivate();
        (void)QTest::qWaitForWindowActive(window.get());
        page = ui().item("templatingPage")->property("page").value<TemplatingPageModel *>();
        EXPECT_TRUE(QTest::qWaitFor([this] { return page->isOpen(); }));
    }

    Ui ui() { return Ui(window.get()); }

    StoredCompany company;
    AppSettings settings;
    UserSettings userSettings;
    HardwareManager hardware;
    Cloud cloud{QUrl()}; // never asked
    TaskQueue work;
    Services services{{company.store, settings, userSettings, commandTable()}, cloud, hardware, work};
    Shell shell{services};
    QQmlEngine engine;
    std::unique_ptr<QQuickWindow> window;
    TemplatingPageModel *page = nullptr;
};

} // namespace vardel
