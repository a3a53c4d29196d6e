/*
 * Checks for each kind of entity that a stored sample is written back as it was read, and that a
 * new entity writes the same top-level keys. The samples are JSON files found by the name in Form,
 * and Form::make creates the matching entity. A last test loads a drop-in that is delivered with
 * the program.
 */
#include "core/JsonText.h"
#include "model/elements/DropInElement.h"
#include "model/entities/AssetEntity.h"
#include "model/entities/DrawingEntity.h"
#include "model/entities/DropinEntity.h"
#include "model/entities/EdgeStyleSetEntity.h"
#include "model/entities/JobDetailsEntity.h"
#include "model/entities/JobEntity.h"
#include "model/entities/LayoutEntity.h"
#include "model/entities/PhotoEntity.h"
#include "support/Paths.h"

#include <QFile>
#include <gtest/gtest.h>
#include <nlohmann/json.hpp>

using namespace vardel;

namespace {

// Gives each kind a plain function of one signature, so that its address can stand in the Form
// table.
template <class Kind> std::unique_ptr<Entity> make()
{
    return std::make_unique<Kind>();
}

struct Form {
    const char *file; // each key that other programs read and write, once
    std::unique_ptr<Entity> (*make)();
};
class StoredFormsTest : public testing::TestWithParam<Form>
{
};

TEST_P(StoredFormsTest, AreWrittenAsTheyAreRead)
{
    QFile file(projectFile(QStringLiteral("tests/data/stored/%1.json").arg(GetParam().file)));
    ASSERT_TRUE(file.open(QFile::ReadOnly));
    const Json stored = parseJson(file.readAll());

    const auto entity = GetParam().make();
    ASSERT_TRUE(entity->setAttributes(dumpJson(stored)));
    // Both sides are parsed and dumped with indentation, so spacing does not matter and a failure
    // shows the line that differs.
    EXPECT_EQ(dumpIndentedJson(parseJson(entity->attributes())), dumpIndentedJson(stored));

    // Without the stored text to lean on, a new one has the same keys.
    const Json fresh = parseJson(GetParam().make()->attributes());
    // The loop finds keys missing from the new entity, and the size check below limits extra ones.
    // "categories" is exempt because new job details are written without it.
    for (auto it = stored.begin(); it != stored.end(); ++it)
        EXPECT_TRUE(fresh.contains(it.key()) || it.key() == "categories") << it.key();
    EXPECT_LE(fresh.size(), stored.size());
}

INSTANTIATE_TEST_SUITE_P(
    Kinds, StoredFormsTest,
    testing::Values(
        Form{"job", make<JobEntity>}, Form{"drawing", make<DrawingEntity>},
        Form{"layout", make<LayoutEntity>}, Form{"dropin", make<DropinEntity>},
        Form{"dropinFolder", make<DropinFolderEntity>}, Form{"jobDetails", make<JobDetailsEntity>},
        Form{"photo", make<PhotoEntity>}, Form{"asset", make<AssetEntity>},
        Form{"edgeStyleSet", make<EdgeStyleSetEntity>}),
    [](const auto &info) { return std::string(info.param.file); });

TEST(Dropins, TheMarkOfACenterLineComesWithTheProgram)
{
    const auto mark = loadDropin("centerline.json");
    EXPECT_TRUE(mark->isValid());
    EXPECT_TRUE(mark->elements()->front()->start().equals({0, 0}));
    EXPECT_THROW(loadDropin("missing.json"), std::runtime_error);
}

} // namespace
