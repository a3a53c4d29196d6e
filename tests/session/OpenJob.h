/*
 * Stores a job in a company of its own and opens it in a session whose designer keeps notes
 * instead of showing anything. A test puts its answers into the designer's fields, acts through
 * job, page, start or measure, and then reads what was noted. Company, settings and designer
 * belong to OpenJob and stay the same when reopen replaces the session.
 */
#pragma once

#include "commands/CommandTable.h"
#include "hardware/Measurement.h"
#include "model/elements/CapturedPointElement.h"
#include "session/CaptureCommand.h"
#include "session/DrawingContext.h"
#include "session/JobContext.h"
#include "session/PageWriter.h"
#include "session/Services.h"
#include "session/SessionContext.h"
#include "session/settings/AppSettings.h"
#include "session/settings/UserSettings.h"
#include "storage/Jobs.h"
#include "storage/LoadedJob.h"
#include "storage/StoredCompany.h"

#include <QCoroTimer>

namespace vardel {

// Notes what a session tells its page, and gives the answers prepared here.
class NotingDesigner final : public Designer
{
public:
    // Keeps the latest hint, whereas popups and sounds collect until a test clears them.
    void hint(const DesignCommand &command) override { hintText = command.hintText(); }
    void popup(UxDesignerPopupType, const QString &title, const QString &message, const QString &) override
    {
        popups << title + ": " + message;
    }
    void busy(bool on) override { isBusy = on; }
    void play(UxDesignerAudioType sound) override { sounds << sound; }
    void takeMeasurement() override { ++measurementsWanted; }
    QCoro::Task<PopupResult> prompt(PromptText) override { co_return PopupResult::Primary; }

    double fingerWidth() const override { return fingerWidthOnPage; }
    // The request is ignored: the same hits are given until the test changes them.
    std::vector<HitResult> hit(const HitRequest &) override { return hits; }
    QCoro::Task<LayoutChoice> layoutAssistant() override
    {
        // Sleeping hands control back to the event loop, so a test can go on while the answer is
        // due and end the wait by clearing isThinking.
        while (isThinking)
            co_await QCoro::sleepFor(std::chrono::milliseconds(1));
        co_return std::as_const(layoutChoice); // QCoro moves what is not const, members, too
    }
    // Copied rather than moved, so that the same answer is there for a second question.
    QCoro::Task<QString> selectSlab() override { co_return std::as_const(slabProduct); }
    QCoro::Task<EdgeStyleChoice> replaceEdgeStyles(bool) override
    {
        co_return std::as_const(edgeStyleChoice);
    }

    std::vector<HitResult> hits;
    double fingerWidthOnPage = 0;
    LayoutChoice layoutChoice;
    QString slabProduct;
    EdgeStyleChoice edgeStyleChoice;
    bool isThinking = false; // gives no answer yet
    bool isBusy = false;
    QString hintText;
    QStringList popups;
    QList<UxDesignerAudioType> sounds;
    int redraws = 0, measurementsWanted = 0;
};

// A stored job, open in a session as the templating page has it.
class OpenJob
{
public:
    // The span does not own its rows, so a caller's own table must outlive this object.
    explicit OpenJob(std::span<const CommandRow> commands = commandTable())
        : commands(commands)
    {
        JobEntity job;
        job.name = "Kitchen";
        job.jobStatusId = 1;
        job.edgeStyleSetId = company.stylesId;
        const Response<> made = jobs::create(company.store, job);
        // googletest allows no ASSERT in a constructor, so a failure is noted here and the
        // constructor goes on.
        EXPECT_TRUE(made) << made.message.toStdString();
        id = job.id;
        open();
    }
    ~OpenJob()
    {
        // Members are destroyed after this body, so the store in company is still there while the
        // pages are waited for.
        session.reset();
        waitForStoredPages(); // one that was left does not
    }

    void open()
    {
        Response<LoadedJob> loaded = SessionContext::loadJob(company.store, id);
        // On failure this returns before session is set. It is null then, and job and page must
        // not be called.
        ASSERT_TRUE(loaded) << loaded.message.toStdString();
        session = SessionContext::open({company.store, settings, userSettings, commands}, std::move(*loaded));
        session->attach(&designer);
    }
    // What was not stored is lost here, but popups noted earlier stay in the designer's list.
    void reopen()
    {
        EXPECT_TRUE(session->close());
        session.reset();
        open();
    }

    JobContext &job() const { return *session->job; }
    DrawingContext &page() const { return *job().drawing(); }
    std::shared_ptr<DesignCommand> start(const char *type, bool isNewWork = true) const
    {
        return session->commands.createCommand(type, isNewWork);
    }
    // What a levelled head reports for this place on the page.
    void measure(Point point, float altitude = 0, HardwareType head = HardwareType::Mock) const
    {
        // A test can pass for another kind of head by giving its type.
        DeviceInformation device;
        device.hardwareType = head;
        // The current command must be one that captures, since asCapture is used unchecked; start
        // it first.
        const auto command = session->commands.current();
        // The x of the head runs against that of the page: the place (10, 5) is sent as (-10, 5,
        // 0).
        command->asCapture()->onRawMeasurement(
            Measurement(altitude, 0, 1, Point3D{-point.x, point.y, 0}), {}, device);
    }

    StoredCompany company;
    std::span<const CommandRow> commands;
    AppSettings settings;
    UserSettings userSettings;
    NotingDesigner designer;
    QUuid id;
    std::shared_ptr<SessionContext> session;
};

} // namespace vardel
