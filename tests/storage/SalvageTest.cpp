#include "storage/Salvage.h"

#include "storage/Database.h"

#include <QFile>
#include <QTemporaryDir>
#include <gtest/gtest.h>

using namespace vardel;

class SalvageTest : public testing::TestWithParam<const char *>
{
};

TEST_P(SalvageTest, AllThatTheCloudLacksComesAlongExceptWhatWasDamaged)
{
    QTemporaryDir folder, freshFolder;
    Database old(folder.path()), fresh(freshFolder.path());
    ASSERT_TRUE(old.open() && fresh.open());
    constexpr int kRows = 300;
    for (int i = 0; i < kRows; ++i)
        ASSERT_TRUE(old.execute(
            "insert into entity (id, name, attributes, local_revision) values (@Id, @Name, @Text, @Revision)",
            {{"@Id", QUuid::createUuid()},
             {"@Name", QString("row %1.").arg(i)},
             {"@Text", QString(400, 'x')},
             {"@Revision", i % 2 ? QUuid::createUuid() : QUuid()}})); // every other one is sent
    old.close();

    QFile file(old.filePath());
    ASSERT_TRUE(file.open(QFile::ReadWrite));
    constexpr int kPage = 4096;
    const auto at = file.readAll().indexOf(GetParam());
    ASSERT_TRUE(at > 0 && file.seek(at / kPage * kPage) && file.write(QByteArray(kPage, 'x')) == kPage);
    file.close();

    ASSERT_TRUE(old.open());
    EXPECT_TRUE(old.isDamaged());
    EXPECT_FALSE(fresh.isDamaged());
    old.close();
    const int count = salvageUnsent(old.filePath(), fresh.filePath());
    EXPECT_GT(count, kRows / 2 - 10);
    EXPECT_LT(count, kRows / 2);
    EXPECT_EQ(fresh.value("select count(*) from entity")->toInt(), count);
    for (const auto &[name, isThere] :
         {std::pair("row 1.", 1), {"row 2.", 0}, {GetParam(), 0}, {"row 275.", 1}})
        EXPECT_EQ(
            fresh.value("select count(*) from entity where name = @Name", {{"@Name", QString(name)}})
                ->toInt(),
            isThere)
            << name;
    EXPECT_TRUE(fresh.open().isNew) << "the cloud has still to send all else";
}
INSTANTIATE_TEST_SUITE_P(
    , SalvageTest, testing::Values("row 151.", "row 299.")); // the last one is found, too
