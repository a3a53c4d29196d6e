/*
 * Pairs the members of a problem report with their keys. The report hands its two nested parts to
 * the archive under keys of their own, each with its own fields method, and adds the names of job,
 * company and sender beside them.
 */
#include "model/entities/Event.h"

#include "model/FieldArchive.h"

namespace vardel {

void IssueDetail::User::fields(FieldArchive &ar)
{
    ar("summary", summary);
    ar("type", type);
    ar("typeEmoji", typeEmoji);
    ar("severity", severity);
    ar("severityEmoji", severityEmoji);
    // A text like its neighbours, not a bool.
    ar("workaroundAvailable", workaroundAvailable);
    ar("howOften", howOften);
    ar("reproSteps", reproSteps);
    ar("actualBehavior", actualBehavior);
    ar("expectedBehavior", expectedBehavior);
}

void IssueDetail::System::fields(FieldArchive &ar)
{
    ar("serverType", serverType);
    ar("applicationArea", applicationArea);
    ar("appVersion", appVersion);
    ar("windowsVersion", windowsVersion);
    ar("machineName", machineName);
    ar("laserVersion", laserVersion);
    ar("applicationSettings", applicationSettings);
    ar("designerSettings", designerSettings);
}

void IssueDetail::fields(FieldArchive &ar)
{
    ar("userDetail", userDetail);
    ar("systemDetail", systemDetail);
    ar("jobName", jobName);
    ar("companyName", companyName);
    ar("submittedByName", submittedByName);
    ar("submittedByEmail", submittedByEmail);
}

} // namespace vardel
