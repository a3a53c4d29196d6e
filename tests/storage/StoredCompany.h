/*
 * Builds a small database in a temporary folder by plain inserts and signs its user in through the
 * bootstrap functions. The constructor opens it, seeds it in one transaction and signs in, in this
 * order, since signing in reads the seeded rows. The system and the user with all rights are then
 * kept in the store, so a test that changes them in the database has to call signIn or restart to
 * see the effect.
 */
#pragma once

#include "model/entities/Entity.h"
#include "storage/Bootstrap.h"
#include "storage/Database.h"
#include "storage/Store.h"
#include "storage/UserState.h"

#include <QTemporaryDir>
#include <gtest/gtest.h>

namespace vardel {

// A database as a synchronisation leaves it: system, user and company with a work container, an edge-style
// set and the rights of one capability.
class StoredCompany
{
public:
    const QUuid userId{"{00000000-0000-0000-0000-00000000000a}"};
    const QUuid companyId{"{00000000-0000-0000-0000-00000000000b}"};
    const QUuid workId{"{00000000-0000-0000-0000-00000000000c}"};
    const QUuid stylesId{"{00000000-0000-0000-0000-00000000000d}"};

    // letters are the rights that the one capability gives on type 400. nests adds feature 5 to
    // the company and makes status 1 list its rights for type 402 instead of 400.
    explicit StoredCompany(const QByteArray &letters = "crud", bool nests = false)
    {
        EXPECT_TRUE(db.open());
        {
            Database::Transaction seeding(db);
            seed(letters, nests);
            EXPECT_TRUE(seeding.commit());
        }
        signIn();
    }

    void seed(const QByteArray &letters, bool nests)
    {
        // Capability 1 is defined here; the user's entry for the company and the row of type 1
        // below refer to it by this number.
        insert(
            10, QUuid::createUuid(), {CompanyBootstrap::SystemId},
            R"({"entityTypes":[{"id":2000,"externalStore":true}],"capabilities":[{"id":1,
                "featurePermissions":[{"id":3,"permissions":"crude"},{"id":5,"permissions":"e"},
                    {"id":6,"permissions":"e"},{"id":7,"permissions":"e"},{"id":9,"permissions":"e"}],
                "entityPermissions":[{"id":400,"permissions":")"
                + letters + R"("}]}]})");
        insert(
            11, QUuid::createUuid(), {userId},
            R"({"id":")" + text(userId) + R"(","firstName":"Ada","lastName":"Stone",
                "companies":[{"id":")"
                + text(companyId) + R"(","name":"Shop","userCapabilities":[1]}]})");
        insert(
            12, QUuid::createUuid(), {companyId},
            R"({"id":")" + text(companyId) + R"(","name":"Shop","features":[1,)" + (nests ? "5," : "")
                + R"(3,6,7,9],
                "rootContainers":[{"id":")"
                + text(workId) + R"(","entityTypeId":1000,"name":"Work"}],
                "jobStatuses":[
                    {"id":2,"displayOrder":2,"name":"Templated","isActive":true},
                    {"id":1,"displayOrder":1,"name":"To template","bgColor":"#FFD98200","isActive":true,
                     "entityPermissions":[{"id":)"
                + (nests ? "402" : "400") + R"(,"permissions":"cru"}]}]})");
        insert(100, userId, {}, "{}");
        insert(200, companyId, {}, "{}");
        insert(1, QUuid::createUuid(), {userId, companyId}, R"({"capabilities":[1]})");
        insert(1000, workId, {companyId}, "{}");
        insert(301, stylesId, {companyId}, R"({"name":"Shop standard","styles":[]})");
    }

    void signIn()
    {
        // The order matters: activateCompany is given the store with the system and the user
        // already in it, and the user it returns replaces that one.
        store.system = *bootstrap::loadSystem(db);
        store.user = *bootstrap::loadUser(db, userId);
        const auto user = bootstrap::activateCompany(store, *bootstrap::queryCompany(db, companyId));
        ASSERT_TRUE(user) << user.message.toStdString();
        store.user = *user;
    }

    void restart()
    {
        db.close();
        ASSERT_TRUE(db.open());
        signIn();
    }

    // The revision is the row's own id and the local one is null, so the row looks as if it came
    // from the cloud and was not changed since. The path joins the ancestors with dots, the
    // outermost first.
    void insert(int type, QUuid id, const QList<QUuid> &ancestors, const QByteArray &attributes)
    {
        QStringList path;
        for (QUuid ancestor : ancestors)
            path << formatCanonical(ancestor);
        EXPECT_EQ(
            db.execute(
                "insert into entity (id, type_id, path, attributes, status, created_at, updated_at, "
                "revision, "
                "local_revision) values (@Id, @Type, @Path, @Attributes, 1, 1, 1, @Id, @None)",
                {{"@Id", id},
                 {"@Type", type},
                 {"@Path", path.isEmpty() ? QString() : path.join('.')},
                 {"@Attributes", attributes},
                 {"@None", QUuid()}}),
            1);
    }

    QByteArray attributes(QUuid id)
    {
        return db.value("select attributes from entity where id = @Id", {{"@Id", id}})->toString().toUtf8();
    }

    static QByteArray text(QUuid id) { return id.toByteArray(QUuid::WithoutBraces); }

    // Each of these members uses the one above it. They are destroyed in reverse, so the database
    // goes before its folder is deleted.
    QTemporaryDir folder;
    Database db{folder.path()};
    Store store{db};
};

} // namespace vardel
