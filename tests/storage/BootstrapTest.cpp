#include "StoredCompany.h"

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
    ASSERT_TRUE(company.db.execute("update entity set attributes = '{' where type_id = 12"));
    EXPECT_EQ(bootstrap::queryCompany(company.db, company.companyId).result, RequestResult::Invalid);
    auto other = std::make_shared<CompanyBootstrap>();
    other->id = QUuid::createUuid();
    EXPECT_EQ(bootstrap::activateCompany(company.store, other).result, RequestResult::Unauthorized);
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
    EXPECT_FALSE(Access().canRead(company.companyId));
}

} // namespace
