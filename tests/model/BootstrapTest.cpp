/*
 * Feeds small JSON texts to the start-up records of a system and of a company, then asks them for
 * permissions, statuses and addresses. The records are filled through populate, which answers
 * false when the text cannot be parsed, and the queries then read the catalogues it built. Members
 * left out of the texts show which default stands in for them. The last test compares version
 * texts and needs no record.
 */
#include "model/bootstrap/CompanyBootstrap.h"
#include "model/bootstrap/SystemBootstrap.h"

#include <gtest/gtest.h>

using namespace vardel;

namespace {

TEST(BootstrapTest, SystemAddsUpWhatCapabilitiesGrant)
{
    const QByteArray text = R"({"entityTypes":[{"id":2000,"externalStore":true},{"id":400}],
        "capabilities":[{"id":1,"entityPermissions":[{"id":400,"permissions":"r"}]},
                        {"id":2,"entityPermissions":[{"id":400,"permissions":"cu"},{"id":401,"permissions":"d"}],
                         "featurePermissions":[{"id":5,"permissions":"e"}]}],
        "database":{"version":"1","fingerprint":"dev"}})";
    SystemBootstrap system;
    ASSERT_TRUE(system.populate(text));
    ASSERT_TRUE(system.populate(text));
    EXPECT_EQ(system.capabilities.size(), 4); // reading over a record adds to its catalogues
    system.clear();
    ASSERT_TRUE(system.populate(text));
    EXPECT_EQ(system.capabilities.size(), 2);
    EXPECT_EQ(system.database.fingerprint, "dev");
    EXPECT_TRUE(system.isAssetEntity(EntityType::AssetJpgOriginal));
    EXPECT_FALSE(system.isAssetEntity(EntityType::Job));
    const PermissionMap expected{{400, "cur"}, {401, "d"}};
    // Entity 400 gets "cu" from capability 2 and "r" from capability 1, joined in the order in
    // which the ids are asked for. Id 9 is not in the text and adds nothing.
    EXPECT_EQ(system.buildEntityPermissionsFromCapabilitiesMap({2, 9, 1}), expected);
    EXPECT_EQ(system.buildFeaturesFromCapabilitiesMap({1, 2}).keys(), QList<int>{5});
    EXPECT_FALSE(system.populate("{"));
}

TEST(BootstrapTest, CompanyOrdersItsStatuses)
{
    CompanyBootstrap company;
    EXPECT_EQ(company.getInitialJobStatusId(), 0);
    ASSERT_TRUE(company.populate(R"({"ID":"11111111-2222-3333-4444-555555555555","jobStatuses":[
        {"id":7,"displayOrder":3,"isActive":true},{"id":8,"displayOrder":1},
        {"id":9,"displayOrder":2,"name":"first","isActive":true,
         "entityPermissions":[{"id":401,"permissions":"cru"}]},
        {"id":9,"displayOrder":4,"name":"second"}]})"));
    EXPECT_FALSE(company.id.isNull());
    // The second status with id 9 is dropped and the first one kept. Status 8 has the lowest
    // displayOrder but is not active, so the initial status is 9 (order 2) ahead of 7 (order 3).
    EXPECT_EQ(company.jobStatuses.size(), 3);
    EXPECT_EQ(company.getInitialJobStatusId(), 9);
    EXPECT_EQ(company.getJobStatus(9).name, "first");
    // An unknown id yields an empty status with id 0, so callers can tell it by its id.
    EXPECT_EQ(company.getJobStatus(1).id, 0);
    EXPECT_TRUE(company.getJobStatus(9).checkEntityPermission(EntityType::Drawing, Permission::Update));
    EXPECT_FALSE(company.getJobStatus(9).checkEntityPermission(EntityType::Drawing, Permission::Delete));
    EXPECT_FALSE(company.getJobStatus(9).checkEntityPermission(EntityType::Job, Permission::Read));
    EXPECT_TRUE(company.getRootContainerId(EntityType::ContainerWork).isNull());
}

TEST(BootstrapTest, KindsOfAddressesAreNumbersOrNames)
{
    CompanyBootstrap company;
    ASSERT_TRUE(company.populate(
        R"({"addresses":[{"addressType":"Staging","city":"Shop"},{"addressType":3},{"addressType":"Depot"}]})"));
    // With no name in the text, the city answers for it. The kind may be written as "Staging" or
    // as 3, and an unknown kind does not make populate fail.
    EXPECT_EQ(company.addresses[0].name(), "Shop");
    EXPECT_EQ(company.addresses[0].addressType, AddressType::Staging);
    EXPECT_EQ(company.addresses[1].addressType, AddressType::Staging);
    EXPECT_NE(company.addresses[2].addressType, AddressType::Business);
}

TEST(BootstrapTest, VersionsCompareByNumber)
{
    // Parts compare as numbers: 2 is less than 10, so "1.2.3" is older than "1.10.0". Missing
    // parts count as zero, and a text that is empty or not purely numeric on either side gives
    // false.
    const struct {
        const char *app, *package;
        bool isOlder;
    } cases[] = {{"1.2.3", "1.10.0", true},  {"1.10", "1.2.3", false},  {"1.2", "1.2", false},
                 {"", "1.2", false},         {"1.2", "", false},        {"abc", "1.2", false},
                 {"1.2", "1.3-beta", false}, {"1.2", "1.2.0.0", false}, {"1.2", "1.2.0.1", true}};
    for (const auto &[app, package, isOlder] : cases)
        EXPECT_EQ(isAppVersionOlder(app, package), isOlder) << app << " " << package;
}

} // namespace
