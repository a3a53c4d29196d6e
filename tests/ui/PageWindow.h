#pragma once

#include "cloud/Cloud.h"
#include "commands/CommandTable.h"
#include "hardware/HardwareManager.h"
#include "model/entities/JobEntity.h"
#include "session/PageWriter.h"
#include "session/Services.h"
#include "session/TaskQueue.h"
#include "session/Worker.h"
#include "session/settings/AppSettings.h"
#include "session/settings/UserSettings.h"
#include "storage/Jobs.h"
#include "storage/StoredCompany.h"
#include "support/Ui.h"
#include "ui/Shell.h"
#include "ui/Ui.h"
#include "ui/designer/FileQuestion.h"

#include <QQmlComponent>
#include <QQmlEngine>

namespace vardel {

// One page of the program in a window of its own, with the services that pages use and a stored company.
class PageWindow
{
public:
    explicit PageWindow(const QByteArray &letters = "crud", bool nests = false)
        : company(letters, nests)
    {
    }
    // What the page has begun ends while all that it uses is still there.
    ~PageWindow()
    {
        window.reset();
        EXPECT_TRUE(QTest::qWaitFor([this] { return openedJob.expired(); })) << "the job is still held";
        EXPECT_TRUE(waitForWorkers()) << "a worker is stuck";
        waitForStoredPages();
    }

    QUuid add(const QString &name, const QString &reference = {}, QUuid stylesId = {})
    {
        JobEntity job;
        job.name = name;
        job.reference = reference;
        job.jobStatusId = 1;
        job.edgeStyleSetId = stylesId.isNull() ? company.stylesId : stylesId;
        const auto created = jobs::create(company.store, job);
        EXPECT_TRUE(created) << created.message.toStdString();
        EXPECT_TRUE(jobs::updateSummary(company.store, job.id));
        return job.id;
    }

    Ui ui() { return Ui(window.get()); }

    bool waitForWorkers() // until all that was begun has ended
    {
        int quietLooks = 0;
        return QTest::qWaitFor([&] {
            quietLooks = workers().activeThreadCount() ? 0 : quietLooks + 1;
            return quietLooks == 2; // what a worker has answered was heard between them
        });
    }

    // What the dialog for files asks; null while there is none
    FileQuestion *fileQuestion() const { return shell.dialogs.findChild<FileQuestion *>(); }
    FileQuestion *waitForFileQuestion() { return ui().item("files") ? fileQuestion() : nullptr; }

protected:
    void open(const QByteArray &page, QSize size) // a type of QML; its item is found by this name
    {
        prepareEngine(engine);
        QQmlComponent component(&engine);
        component.setData(
            "import QtQuick; import Vardel.Ui; AppWindow { visible: true; " + page + " { objectName: '" + page
                + "'; anchors.fill: parent; focus: true } }",
            {});
        window.reset(qobject_cast<QQuickWindow *>(component.beginCreate(engine.rootContext())));
        if (!window)
            throw std::runtime_error(component.errorString().toStdString());
        shell.dialogs.setWindow(window.get());
        component.completeCreate();
        window->resize(size);
        window->requestActivate();
        (void)QTest::qWaitForWindowActive(window.get(), kPatience);
    }

public:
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
    std::weak_ptr<SessionContext> openedJob; // that the page has opened
};

} // namespace vardel
