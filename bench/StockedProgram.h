/*
 * Launches the program, signs in and writes the wanted number of jobs straight into its store, all
 * in the constructor. A benchmark must look at isStocked before it measures, since a failure on
 * the way only leaves that false.
 */
#pragma once

#include "app/Program.h"
#include "model/entities/EdgeStyleSetEntity.h"
#include "model/entities/JobEntity.h"
#include "storage/Jobs.h"
#include "storage/UserState.h"

namespace vardel {

// The whole program, signed in, with jobs in its list.
class StockedProgram : public Program
{
public:
    explicit StockedProgram(int jobs)
    {
        SetUp();
        start();
        if (!hasJobs())
            return;
        const Store &store = app->shell().services.store;
        // One transaction holds all jobs, and an early return leaves it without a commit.
        Database::Transaction transaction(store.db);
        for (int i = 0; i < jobs; ++i) {
            JobEntity job;
            job.name = "Job " + QString::number(i);
            job.jobStatusId = store.user->company->jobStatuses.front().id;
            job.edgeStyleSetId = store.user->firstOrDefaultEdgeStyleSet()->id;
            if (!jobs::create(store, job) || !jobs::updateSummary(store, job.id))
                return;
        }
        isStocked = transaction.commit();
    }
    void start()
    {
        launch();
        signIn();
    }
    // The page alone is not enough: its first row must be there, too.
    bool isUsable() { return app->shell().page() == "home" && ui->has("jobRow0"); }
    using Program::app, Program::launch, Program::ui;
    bool isStocked = false;

private:
    void TestBody() override { }
};

} // namespace vardel
