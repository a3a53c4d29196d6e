/*
 * Gives a test an installation of its own: a database in a temporary folder, a store over it and a
 * connection to the development server. Call signIn() first, since the job and synchronisation
 * helpers read the user, company and edge styles that it puts into the store. The helpers then go
 * through the program's own storage and cloud functions, so a test works on rows as the program
 * writes them.
 */
#pragma once

#include "cloud/AssetTransfer.h"
#include "cloud/Cloud.h"
#include "cloud/Login.h"
#include "cloud/Synchronize.h"
#include "model/entities/DrawingEntity.h"
#include "model/entities/EdgeStyleSetEntity.h"
#include "model/entities/JobEntity.h"
#include "storage/Bootstrap.h"
#include "storage/Database.h"
#include "storage/Drawings.h"
#include "storage/Jobs.h"
#include "storage/Store.h"
#include "storage/UserState.h"

#include "devcloud/DevCloud.h"

#include <QTemporaryDir>
#include <gtest/gtest.h>

namespace vardel {

// One installation of the program, signed in as it does at start.
struct Client {
    // Throws because gtest's ASSERT macros return from the function and so cannot be used in a
    // constructor.
    explicit Client(const DevCloud &server, const DevAccount &account = {})
        : cloud(server.baseUri())
        , account(account)
    {
        if (!db.open())
            throw std::runtime_error("no database");
    }

    // The order matters: the login gives the user id by which the user is loaded again after its
    // synchronisation, and that loaded user lists the companies, of which the last is activated. A
    // failed ASSERT leaves this method but not the calling test.
    void signIn()
    {
        const auto user = loginCloud(cloud, account.email, account.password);
        ASSERT_TRUE(user) << user.message.toStdString();
        store.user = *user;
        ASSERT_TRUE(synchronizeSystem(cloud, store));
        store.system = *bootstrap::loadSystem(db);
        ASSERT_TRUE(synchronizeUser(cloud, store));
        store.user = *bootstrap::loadUser(db, store.user->user.id);
        ASSERT_FALSE(store.user->user.companies.isEmpty());
        const QUuid company = store.user->user.companies.last().id;
        ASSERT_TRUE(synchronizeCompany(cloud, store, company));
        const auto active = bootstrap::activateCompany(store, *bootstrap::queryCompany(db, company));
        ASSERT_TRUE(active) << active.message.toStdString();
        store.user = *active;
    }

    SyncResult synchronizeWork(qint64 lastSyncTime = 0, std::stop_token stop = {})
    {
        SyncRequest request;
        request.rootEntityId = store.user->company->id;
        request.typeIds = syncTypes::Work;
        request.parentTypeId = int(EntityType::Job);
        request.days = 45;
        request.lastSyncTime = lastSyncTime;
        return synchronize(cloud, store, request, std::move(stop));
    }

    // As the photos page has it done
    SynchronizedPhotos synchronizePhotos(QUuid jobId, AssetSyncType fetched = AssetSyncType::Both)
    {
        // The qualified name is needed because this method hides the free function. Rows come
        // first, as the transfer is given what they brought; the result returned is that of the
        // files.
        SynchronizedPhotos done = vardel::synchronizePhotos(cloud, store, jobId);
        const Response<> files = transferPhotos(cloud, store, jobId, done, {}, fetched);
        done.result = files.result;
        done.message = files.message;
        return done;
    }

    JobEntity createJob(const QString &name)
    {
        JobEntity job;
        job.name = name;
        job.edgeStyleSetId = store.user->edgeStyleSets.front()->id;
        EXPECT_TRUE(jobs::create(store, job));
        return job;
    }
    DrawingEntity createPage(const JobEntity &job, const QString &name)
    {
        DrawingEntity page;
        page.name = name;
        EXPECT_TRUE(drawings::create(store, job, page));
        return page;
    }
    void renamePage(QUuid id, const QString &name)
    {
        auto page = drawings::get(store, id);
        ASSERT_TRUE(page) << page.message.toStdString();
        page->name = name;
        EXPECT_TRUE(drawings::update(store, *page));
    }
    QString pageName(QUuid id) { return drawings::get(store, id)->name; }
    QString value(const char *sql, QUuid id) { return db.value(sql, {{"@Id", id}})->toString(); }

    // Members are built in this order and destroyed in reverse: the database needs the folder's
    // path and the store needs the database, so the folder must stay first.
    QTemporaryDir folder;
    Database db{folder.path()};
    Cloud cloud;
    DevAccount account;
    Store store{db};
};

} // namespace vardel
