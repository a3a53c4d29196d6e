/*
 * Creates, lists and removes containers of a company, then checks which other companies its
 * relations lead to.
 */
#include "storage/Containers.h"

#include "StoredCompany.h"

using namespace vardel;

namespace {

TEST(ContainersTest, HoldRowsAndWhatOthersShare)
{
    StoredCompany company;
    const Store &store = company.store;
    const auto made = containers::create(store, EntityType::ContainerConfig, company.companyId, "Config");
    ASSERT_TRUE(made);
    EXPECT_EQ(containers::query(store, company.companyId, EntityType::ContainerConfig)->front().id, made->id);
    // The parent is valid here, so the empty type alone is the reason to refuse; in the next call
    // it is the unknown parent.
    EXPECT_FALSE(containers::create(store, {}, company.companyId, "Config"));
    EXPECT_FALSE(containers::create(store, EntityType::ContainerConfig, QUuid::createUuid(), "Config"));
    ASSERT_TRUE(containers::remove(store, made->id));
    EXPECT_EQ(*containers::queryCount(store, company.companyId, EntityType::ContainerConfig), 0);

    const QUuid partner = QUuid::createUuid();
    company.insert(200, partner, {}, "{}");
    // The path of the relation holds both company ids, which is what links them.
    company.insert(1, QUuid::createUuid(), {company.companyId, partner}, "{}");
    const auto related = relations::queryEntities(store, EntityType::Company);
    ASSERT_TRUE(related);
    ASSERT_EQ(related->size(), 1u);
    EXPECT_EQ(related->front().id, partner);
    // Ending either the relation or the partner must hide the partner. The own company is spared
    // by its id, and status 1 is put back so that the second round tests one ended row alone.
    for (const char *ended : {"1", "200"}) {
        const QString rows = QString("where type_id = %1 and id <> @Id").arg(ended);
        ASSERT_TRUE(
            company.db.execute("update entity set status = 10 " + rows, {{"@Id", company.companyId}}));
        EXPECT_TRUE(relations::queryEntities(store, EntityType::Company)->empty());
        ASSERT_TRUE(company.db.execute("update entity set status = 1 " + rows, {{"@Id", company.companyId}}));
    }
}

} // namespace
