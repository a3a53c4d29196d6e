#pragma once

#include <QByteArray>
#include <QString>
#include <QUuid>

namespace vardel {

class FieldArchive;

// What the cloud is told of: its numbers of the kinds.
enum class EventType : int {
    ClientExceptionUnhandled = 1,
    ClientSession = 2000,
    ClientSessionIssue = 2100,
    ClientDatabaseReset = 3000,
    ClientDatabaseResync = 3010,
    ClientDatabaseSyncWork = 3030,
    ClientDatabaseSyncWorkFailure = 3031,
    ClientDatabaseSyncWorkNoChange = 3032,
    ClientDatabaseSyncCompany = 3040,
    ClientDatabaseSyncCompanyFailure = 3041,
    ClientDatabaseSyncCompanyNoChange = 3042,
    ClientDatabaseSyncInfrastructure = 3050,
    ClientDatabaseSyncInfrastructureFailure = 3051,
    ClientDatabaseSyncInfrastructureNoChange = 3052,
    ClientDatabaseSyncCdn = 3060,
    ClientDatabaseSyncCdnFailure = 3061,
    ClientDatabaseSyncCdnNoChange = 3062,
    ClientHardwareLaserConnect = 4000,
    ClientHardwareLaserFailure = 4001,
    ClientHardwareCameraConnect = 4100,
    ClientHardwareCameraFailure = 4101,
    ClientSystemApplyPatch = 6000,
    ClientSystemPatchUpdated = 6010,
};

// Added to the first of three types that follow each other.
enum class EventOutcome : int { Ok, Failure, NoUpdate };

// A row of the table of events that still have to be sent.
struct Event {
    QUuid id;
    EventType typeId{};
    QUuid companyId, entityId; // null: of none
    QByteArray detail; // JSON
    QString attachmentPath;
    qint64 createdAt = 0; // 100 ns since the year 1, UTC
    QUuid createdBy;
};

// The detail of a problem that the user reports.
struct IssueDetail {
    void fields(FieldArchive &ar);

    struct User {
        void fields(FieldArchive &ar);
        QString summary, type, typeEmoji, severity, severityEmoji, workaroundAvailable, howOften, reproSteps,
            actualBehavior, expectedBehavior;
    };
    struct System {
        void fields(FieldArchive &ar);
        QString serverType, applicationArea, appVersion, windowsVersion, machineName, laserVersion,
            applicationSettings, designerSettings;
    };
    User userDetail;
    System systemDetail;
    QString jobName, companyName, submittedByName, submittedByEmail;
};

} // namespace vardel
