#pragma once

#include "cloud/Cloud.h"
#include "hardware/HardwareManager.h"
#include "model/entities/JobEntity.h"
#include "session/Services.h"
#include "session/TaskQueue.h"
#include "session/settings/AppSettings.h"
#include "session/settings/UserSettings.h"
#include "storage/StoredCompany.h"
#include "support/Ui.h"
#include "ui/Shell.h"
#include "ui/Ui.h"
#include "ui/home/HomePage.h"

#include <QQmlComponent>
#include <QQmlEngine>

namespace vardel {

// The home page of a stored company, in a window of its own once it is shown.
class HomeWindow
{
public:
    explicit HomeWindow(const QByteArray &letters = "crud")
        : company(letters)
    {
    }

    QUuid add(const QString &name, const QString &reference = {})
    {
        JobEntity job;
        job.name = name;
        job.reference = reference;
        job.jobStatusId = 1;
        job.edgeStyleSetId = company.stylesId;
        const auto created = jobs::create(company.store, job);
        EXPECT_TRUE(created) << created.message.toStdString();
        EXPECT_TRUE(jobs::updateSummary(company.store, job.id));
        return job.id;
    }

    void show(QSize size = {1280, 800})
    {
        shell.showHome();
        prepareEngine(engine);
        QQmlComponent component(&engine);
        component.setData(
            "import QtQuick; import Vardel.Ui; AppWindow { visible: true;"
            "HomePage { objectName: 'home'; anchors.fill: parent; focus: true } }",
            {});
        window.reset(qobject_cast<QQuickWindow *>(component.create()));
        if (!window)
            throw std::runtime_error(component.errorString().toStdString());
        window->resize(size);
        window->requestActivate();
        (void)QTest::qWaitForWindowActive(window.get());
    }
    Ui ui() { return Ui(window.get()); }
    bool waitForJob() // that the page opens
    {
        return QTest::qWaitFor([this] { return shell.page() == "templating"; });
    }

    StoredCompany company;
    AppSettings settings;
    UserSettings userSettings;
    HardwareManager hardware;
    Cloud cloud{QUrl("http://127.0.0.1")}; // never asked
    TaskQueue work;
    Services services{{company.store, settings, userSettings, {}}, cloud, hardware, work};
    Shell shell{services};
    QQmlEngine engine;
    std::unique_ptr<QQuickWindow> window;
};

} // namespace vardel
