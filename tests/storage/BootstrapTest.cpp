/*
 * Checks what a user may do and is offered after the bootstrap data is read from a stored
 * database. Each test starts from a StoredCompany or an empty database and changes rows with SQL
 * or inserts. It then loads the data again where needed and asks the access object, the store or
 * the bootstrap functions for the outcome.
 */
#include "StoredCompany.h"

#include "model/entities/EdgeStyleSetEntity.h"

using namespace vardel;

namespace {

TEST(StoredBootstrapTest, SaysWhatIsMissing)
{
    QTemporaryDir folder;
    Database db(folder.path());
    ASSERT_TRUE(db.open());
    EXPECT_EQ(bootstrap::loadSystem(db).message, "Unable to load system data, please sync with cloud");
    EXPECT_EQ(
        bootstrap::loadUser(db, QUuid::createUuid()).message,
        "Unable to load user data, please sync with cloud");
    EXPECT_EQ(bootstrap::queryCompany(db, QUuid::createUuid()).message, "Not found");

    StoredCompany company;
    // Breaks the stored JSON, which must be told apart from a company that isn't there:
    // Unavailable instead of "Not found".
    ASSERT_TRUE(company.db.execute("update entity set attributes = '{' where type_id = 12"));
    EXPECT_EQ(bootstrap::queryCompany(company.db, company.companyId).result, RequestResult::Unavailable);
    auto other = std::make_shared<CompanyBootstrap>();
    other->id = QUuid::createUuid();
    EXPECT_EQ(bootstrap::activateCompany(company.store, other).result, RequestResult::Unauthorized);
}

TEST(StoredBootstrapTest, TheEntryForItsOwnTypeDecidesElseAny)
{
    StoredCompany company;
    // The two entries for 401 add up to "ud" for drawings. Job details have no entry, so they get
    // the letters of all entries together, "rud".
    const QByteArray granted = R"([{"id":400,"permissions":"r"},{"id":401,"permissions":"u"},
                                   {"id":401,"permissions":"d"}])";
    ASSERT_TRUE(company.db.execute(
        "update entity set attributes = json_set(attributes, '$.capabilities[0].entityPermissions', "
        "json(@Granted)) where type_id = 10",
        {{"@Granted", granted}}));
    company.restart();

    Entity entity;
    entity.id = QUuid::createUuid();
    entity.path = formatCanonical(company.companyId) + '.' + formatCanonical(company.workId);
    const std::pair<EntityType, const char *> expected[]
        = {{EntityType::Job, "r"}, {EntityType::Drawing, "ud"}, {EntityType::JobDetail, "rud"}};
    for (const auto &[type, letters] : expected) {
        entity.typeId = type;
        QByteArray allowed;
        // The letters are asked in this order, so the expected strings have to keep it too.
        for (char letter : {'c', 'r', 'u', 'd'})
            if (company.store.user->access.can(letter, entity))
                allowed += letter;
        EXPECT_EQ(allowed, letters);
    }
}

TEST(StoredBootstrapTest, TheNearestRelationDecides)
{
    StoredCompany company;
    // The work container has a relation of its own, which grants nothing.
    company.insert(1, QUuid::createUuid(), {company.companyId, company.workId}, R"({"capabilities":[9]})");
    company.store.user = *bootstrap::loadUser(company.db, company.userId);
    company.signIn();
    const Access &access = company.store.user->access;
    EXPECT_FALSE(access.canUpdate(company.workId));
    EXPECT_FALSE(access.canCreateJob());
    EXPECT_TRUE(access.canUpdate(company.stylesId)); // below the company, but not below the container
    EXPECT_FALSE(access.canRead(QUuid::createUuid()));
    // Access that was loaded from nowhere grants nothing.
    EXPECT_FALSE(Access().canRead(company.companyId));
}

TEST(StoredBootstrapTest, WhatWasDeletedGrantsAndOffersNothing)
{
    StoredCompany company;
    const QUuid styles = QUuid::createUuid();
    company.insert(301, styles, {company.companyId}, R"({"styles":[]})");
    // Marks as deleted all relations and style sets but the new one. The relation inserted further
    // down comes after this update and so stays in force.
    ASSERT_TRUE(company.db.execute(
        "update entity set status = 10 where type_id in (1, 301) and id <> @Id", {{"@Id", styles}}));
    // Adds a second capability that may just read jobs. The new relation points to it, so syncing
    // is allowed and creating is not.
    ASSERT_TRUE(company.db.execute(R"(update entity set attributes = json_insert(attributes,
        '$.capabilities[1]', json('{"id":2,"entityPermissions":[{"id":400,"permissions":"r"}]}'))
        where type_id = 10)"));
    company.insert(1, QUuid::createUuid(), {company.userId, company.companyId}, R"({"capabilities":[2]})");
    company.restart();
    EXPECT_TRUE(company.store.user->access.canSyncJobs());
    EXPECT_FALSE(company.store.user->access.canCreateJob()) << "which the relation before this one granted";
    EXPECT_EQ(company.store.user->firstOrDefaultEdgeStyleSet()->id, styles);
}

TEST(StoredBootstrapTest, OnlyReleasesAndNoticesForThisUserAreOffered)
{
    StoredCompany company;
    const QByteArray here = SystemBootstrap::TargetId.toByteArray(QUuid::WithoutBraces);
    const QByteArray other = StoredCompany::text(company.stylesId),
                     cohort = StoredCompany::text(company.workId);
    // The capital words are placeholders for ids. One id stands for both another target and
    // another cohort. The first release lists a foreign cohort besides the user's own, and one
    // match is enough.
    QByteArray json = R"({"releases":[
        {"title":"b","latestVersion":"2.9.0","targetId":"HERE","cohortIds":["COHORT","OTHER"]},
        {"title":"a","latestVersion":"2.10.0","targetId":"HERE"},
        {"title":"installed","latestVersion":"2.1.0","targetId":"HERE"},
        {"title":"another program's","latestVersion":"3.0.0","targetId":"OTHER"},
        {"title":"another cohort's","latestVersion":"3.0.0","targetId":"HERE","cohortIds":["OTHER"]}],
      "appNotices":[
        {"title":"b","activeFrom":"2020-01-01T00:00:00Z","activeTo":"2999-01-01T00:00:00Z","updatedAt":"2020-01-01T00:00:00Z"},
        {"title":"a","activeFrom":"2020-01-01T00:00:00Z","activeTo":"2999-01-01T00:00:00Z","updatedAt":"2021-01-01T00:00:00Z","targetId":"HERE"},
        {"title":"over","activeFrom":"2020-01-01T00:00:00Z","activeTo":"2021-01-01T00:00:00Z"},
        {"title":"to come","activeFrom":"2998-01-01T00:00:00Z","activeTo":"2999-01-01T00:00:00Z"}]})";
    // The replacement minds upper and lower case, so "cohortIds" and the titles with "another"
    // stay whole.
    json.replace("HERE", here).replace("OTHER", other).replace("COHORT", cohort);
    auto system = std::make_shared<SystemBootstrap>();
    ASSERT_TRUE(system->populate(json));
    // Works on a copy, so the cohort is not added to the company's own user state.
    auto user = std::make_shared<UserState>(*company.store.user);
    user->user.cohorts = {company.workId};
    const Store store(company.db, user, system);

    QString titles;
    for (const auto &release : bootstrap::availableReleases(store, "2.1.0"))
        titles += release.title;
    for (const auto &notice : bootstrap::currentNotices(store))
        titles += notice.title;
    // Releases come first, the newest ahead: 2.10.0 before 2.9.0, which comparing as text would
    // reverse. The notices follow with the latest update first, and the one without a target is
    // meant for every program.
    EXPECT_EQ(titles, "abab");
}

} // namespace
