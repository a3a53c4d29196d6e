#pragma once

#include "app/Application.h"
#include "devcloud/DevCloud.h"
#include "storage/Jobs.h"
#include "support/Ui.h"

#include <QTemporaryDir>
#include <gtest/gtest.h>
#include <optional>

namespace vardel {

// The whole program in its window, against a cloud of its own and a fresh folder.
class Program : public testing::Test
{
protected:
    void SetUp() override { ASSERT_TRUE(cloud.start()); }

    void write(const QString &path, const QByteArray &text)
    {
        QDir(folder.path()).mkpath(QFileInfo(path).path());
        QFile file(folder.filePath(path));
        ASSERT_TRUE(file.open(QFile::WriteOnly) && file.write(text) == text.size());
    }

    void launch(bool mockDevices = false, bool isResettable = false)
    {
        app.reset();
        write(
            "Settings/CloudSettings.json",
            R"({"baseuri":")" + cloud.baseUri().toUtf8() + R"(","isdatabaseresettable":)"
                + (isResettable ? "true}" : "false}"));
        app = std::make_unique<Application>(Application::Options{folder.path(), mockDevices});
        app->shell().services.settings.general.set("ShowNotWelcomeMessage", !isWelcomed);
        ASSERT_TRUE(app->open());
        ui.emplace(app->window());
        app->window()->requestActivate();
        ASSERT_TRUE(QTest::qWaitForWindowActive(app->window(), kPatience));
    }

    void signIn(const QString &email, const QString &password)
    {
        ASSERT_TRUE(ui->item("email"));
        ui->click("email");
        ui->key(Qt::Key_A, Qt::ControlModifier);
        ui->type(email);
        ui->click("password");
        ui->key(Qt::Key_A, Qt::ControlModifier);
        ui->type(password);
        ui->click("signInButton");
    }
    void signIn() { signIn(account.email, account.password); }

    bool isOn(const char *page, int ms = kPatience)
    {
        return QTest::qWaitFor([&] { return app->shell().page() == page; }, ms);
    }
    bool isHome() { return isOn("home"); }
    bool hasJobs() // of the cloud, in the list of the home page
    {
        return isHome() && QTest::qWaitFor([&] { return app->shell().lastSync().isValid(); });
    }

    const Store &store() { return app->shell().services.store; }
    bool isIdle() // no work in the background is left
    {
        return QTest::qWaitFor([&] { return app->shell().services.work.isIdle(); }, kPatience);
    }

    bool isWelcomed = false; // by a dialog over the home page
    DevAccount account;
    DevCloud cloud;
    QTemporaryDir folder;
    std::unique_ptr<Application> app;
    std::optional<Ui> ui;
};

// Signed in, with a job of the cloud at hand.
class ProgramWithJob : public Program
{
protected:
    void SetUp() override
    {
        Program::SetUp();
        launch();
        signIn();
        ASSERT_TRUE(hasJobs() && isIdle());
        job = jobs::summaries(store())->front();
    }

    JobSummary job;
};

} // namespace vardel
