/*
 * Checks how entities encode their place in a tree as a path of ids, and how a job turns its
 * stored JSON into fields and back. Reading keeps the original text at hand, so that writing can
 * merge changed fields into it, or return it untouched if it could not be read.
 */
#include "model/entities/JobEntity.h"

#include <gtest/gtest.h>
#include <nlohmann/json.hpp>

using namespace vardel;

namespace {

Json parse(const QByteArray &text)
{
    return Json::parse(text.begin(), text.end());
}

TEST(EntityTest, ReadsIdsFromPaths)
{
    Entity company, container;
    company.id = QUuid("{11111111-2222-3333-4444-555555555555}");
    container.id = QUuid("{aaaaaaaa-bbbb-cccc-dddd-eeeeeeeeeeee}");
    // The container's own path has to be set before its child path is built from it. The result
    // joins the ids without dashes by a dot: the first is the root, the last the direct parent.
    container.path = formatChildPath(company);
    const QString path = formatChildPath(container);
    EXPECT_EQ(path, "11111111222233334444555555555555.aaaaaaaabbbbccccddddeeeeeeeeeeee");
    EXPECT_EQ(rootIdOfPath(path), company.id);
    EXPECT_EQ(parentIdOfPath(path), container.id);
    // Empty, too short, one digit short and not hexadecimal: such paths give a null id.
    for (const QString &broken : {QString(), QString("a"), path.left(31), QString(32, 'x')}) {
        EXPECT_TRUE(rootIdOfPath(broken).isNull());
        EXPECT_TRUE(parentIdOfPath(broken).isNull());
    }
    for (const char *form :
         {"11111111222233334444555555555555", "11111111-2222-3333-4444-555555555555",
          "{11111111-2222-3333-4444-555555555555}"})
        EXPECT_EQ(parseCanonical(QString(form)), company.id);
}

TEST(EntityTest, AJobKeepsWhatItDoesNotKnow)
{
    JobEntity job;
    ASSERT_TRUE(job.setAttributes(
        R"({"future":{"a":[1,2.0]},"name":"Kitchen","Reference":"old","jobNotes":"call first",)"
        R"("documentSequence":["11111111-2222-3333-4444-555555555555"],"jobDetailsId":null,)"
        R"("CreatedAt":"2024-05-06T07:08:09.1234567Z"})"));
    EXPECT_EQ(job.name, "Kitchen");
    EXPECT_EQ(job.drawingSequence.size(), 1);
    job.reference = "R7";
    job.notes = QString();
    job.drawingSequence.clear();

    const Json json = parse(job.attributes());
    EXPECT_EQ(json["future"].dump(), R"({"a":[1,2.0]})");
    EXPECT_EQ(json["name"], "Kitchen"); // the stored spelling stays ...
    EXPECT_FALSE(json.contains("Name"));
    EXPECT_EQ(json["reference"], "R7"); // ... except where SQL reads it
    EXPECT_FALSE(json.contains("Reference"));
    EXPECT_EQ(json["documentSequence"].size(), 0u);
    EXPECT_FALSE(json.contains("jobNotes")); // cleared, so it does not come back
    // Seven decimals of a second survive, which would be lost if the time were rewritten from a
    // value in milliseconds.
    EXPECT_EQ(json["CreatedAt"], "2024-05-06T07:08:09.1234567Z");

    EXPECT_EQ(parse(JobEntity().attributes())["Name"], nullptr); // capitals in a new one
}

TEST(EntityTest, AnUnreadableJobKeepsItsText)
{
    for (const QByteArray text :
         {"[1]", "{\"reference\":", R"({"jobStatusId":{}})", R"({"edgeStyleSetId":"x"})"}) {
        JobEntity job;
        EXPECT_FALSE(job.setAttributes(text));
        job.reference = "new";
        // Even after a field was changed, the stored text is returned as it came, so saving cannot
        // overwrite data that was not understood.
        EXPECT_EQ(job.attributes(), text);
        EXPECT_FALSE(job.isReadable());
    }
}

} // namespace
