/*
 * Checks that job details survive reading and writing without losing anything the user did not
 * touch. The tests feed stored JSON to setAttributes, edit the typed values in some cases, and
 * compare what attributes() writes. An unchanged value comes back in its own stored text, a
 * changed one in the program's form, and a removed one stays away. Json keeps the order of its
 * keys, so comparing two dump() texts checks the order as well.
 */
#include "model/entities/JobDetailsEntity.h"

#include <gtest/gtest.h>
#include <nlohmann/json.hpp>

using namespace vardel;

namespace {

Json parse(const QByteArray &text)
{
    return Json::parse(text.begin(), text.end());
}

// One value of each type the first test covers, with variations that must survive: a Uom with and
// without "uom", a null text, a null address line and a property map nested in another. Keys and
// type names are compared as text, so their spelling here is part of the stored form.
const QByteArray kValues = R"({
    "cutoutType":{"type":"Properties","value":{
        "radioOption":{"type":"Text","value":"cutoutSink"},
        "location":{"type":"DrawingIds","value":["11111111-2222-3333-4444-555555555555"]},
        "reveal":{"type":"Uom","value":{"value":0.3175}}}},
    "thickness":{"type":"Uom","value":{"value":3.0,"uom":1}},
    "slabSize":{"type":"Size","value":{"width":330.2,"height":165.1}},
    "area":{"type":"Float","value":12.5},
    "quantity":{"type":"Integer","value":2},
    "sinksOnSite":{"type":"Bool","value":true},
    "TearoutExplained":{"type":"Bool","value":false},
    "templateDate":{"type":"DateTimeUtc","value":"2024-05-06T07:08:09.1234567Z"},
    "templatedBy":{"type":"UserId","value":"11111111-2222-3333-4444-555555555555"},
    "address":{"type":"AddressUS","value":{"streetLine1":"1 Mill Rd","streetLine2":null,"city":"Dale",
        "state":"CO","postalCode":"80301"}},
    "numbers":{"type":"Intsgers","value":[1,2]},
    "texts":{"type":"Strings","value":["a"]},
    "edges":{"type":"EdgeStyles","value":{"edgeStyleSet":"11111111-2222-3333-4444-555555555555",
        "edgeStyles":[4,7],"primaryEdgeName":{"type":"Text","value":"Bullnose"}}},
    "notes":{"type":"Text","value":null}})";

TEST(JobDetailsEntityTest, ValuesOfEveryTypeKeepTheirStoredForm)
{
    JobDetailsEntity details;
    ASSERT_TRUE(details.setAttributes(R"({"account":{"name":"Account","properties":)" + kValues + "}}"));
    const PropertyMap &values = details.account->properties;
    const auto &cutout = std::get<PropertyMap>(findProperty(values, "cutoutType")->value);
    EXPECT_FLOAT_EQ(std::get<UomValue>(findProperty(cutout, "reveal")->value).value, 0.3175f);
    EXPECT_EQ(std::get<EdgeStylesValue>(findProperty(values, "edges")->value).primaryEdgeName, "Bullnose");
    // The sample is parsed and dumped as well, which removes its line breaks and indentation
    // before the comparison.
    EXPECT_EQ(parse(details.attributes())["account"]["properties"].dump(), parse(kValues).dump());

    // Files of other programs have the bare name.
    QByteArray bare = kValues;
    // Here the edge name is a plain string instead of a typed value. Both forms read as the same
    // name, but each has to be written back the way it came.
    bare.replace(R"({"type":"Text","value":"Bullnose"})", "\"Bullnose\"");
    ASSERT_TRUE(details.setAttributes(R"({"account":{"name":"Account","properties":)" + bare + "}}"));
    EXPECT_EQ(std::get<EdgeStylesValue>(findProperty(values, "edges")->value).primaryEdgeName, "Bullnose");
    EXPECT_EQ(parse(details.attributes())["account"]["properties"].dump(), parse(bare).dump());
    // An unknown type makes the whole read fail rather than dropping the one property.
    EXPECT_FALSE(details.setAttributes(R"({"jobInfo":{"properties":{"x":{"type":"Currency","value":1}}}})"));
}

TEST(JobDetailsEntityTest, WhatNobodyChangedStaysToTheLastDigit)
{
    // Each of the first three values would change if it were written from a narrower type: the
    // date has an offset of two hours, 5000000000 does not fit in 32 bits, and 3.1750000001 has
    // more digits than a float holds. The text has no spaces because it is compared directly with
    // the compact dump().
    const QByteArray values = R"({"date":{"type":"DateTimeUtc","value":"2024-05-06T09:08:09.5+02:00"},)"
                              R"("order":{"type":"Integer","value":5000000000},)"
                              R"("thickness":{"type":"Uom","value":{"value":3.1750000001,"uom":1}},)"
                              R"("note":{"type":"Text","value":"old"}})";
    JobDetailsEntity details;
    ASSERT_TRUE(details.setAttributes(
        R"({"categories":{"Material":[{"name":"Material","properties":)" + values + "}]}}"));
    // Properties keep their stored order, so back() is the note. The other three stay untouched.
    details.categories->front().second.front().properties.back().second.value = QString("new");
    QByteArray expected = values;
    expected.replace("old", "new");
    EXPECT_EQ(
        parse(details.attributes())["categories"]["Material"][0]["properties"].dump(),
        expected.toStdString());
}

// Removing the first two entries moves the third from index 2 to index 0. It must not pick up the
// stored text of the entry that used to be there, so stored forms cannot be matched by position
// alone. The loops cover four cases: a date with an offset or in free text, each with the note
// unchanged or edited.
TEST(JobDetailsEntityTest, WithoutTheEntriesBeforeItOneKeepsItsOwnForm)
{
    const auto entry = [](const char *date, const char *note) {
        return QString(R"({"name":"Material","properties":{"date":{"type":"DateTimeUtc","value":"%1"},)"
                       R"("note":{"type":"Text","value":"%2"}}})")
            .arg(date, note)
            .toUtf8();
    };
    for (const char *date : {"2024-05-07T00:30:00+02:00", "May 7, 2024"})
        for (const char *note : {"old", "new"}) {
            JobDetailsEntity details;
            ASSERT_TRUE(details.setAttributes(
                R"({"categories":{"Material":[)" + entry("2024-05-06T07:08:09.5+02:00", "") + ','
                + entry("May 6, 2024", "") + ',' + entry(date, "old") + "]}}"));
            auto &entries = details.categories->front().second;
            entries.erase(entries.begin(), entries.begin() + 2);
            entries.front().properties.back().second.value = QString(note);
            const Json kept = parse(details.attributes())["categories"]["Material"];
            const Json own = kept[0]["properties"]["date"]["value"];
            // An entry equal to its stored form keeps its date text. Once the note is edited, the
            // date with an offset is written in UTC: 00:30 on May 7 at +02:00 is 22:30 on May 6.
            // "May 7, 2024" keeps its text even then.
            if (note == std::string_view("old") || date == std::string_view("May 7, 2024"))
                EXPECT_EQ(own, date);
            else
                EXPECT_EQ(own, "2024-05-06T22:30:00Z");
        }
}

TEST(JobDetailsEntityTest, WhatWasRemovedDoesNotComeBack)
{
    // A new entity writes a null account but leaves "categories" out altogether.
    const Json fresh = parse(JobDetailsEntity().attributes());
    EXPECT_EQ(fresh["formatVersion"], "1.0.0");
    EXPECT_EQ(fresh["account"], nullptr);
    EXPECT_FALSE(fresh.contains("categories"));
    EXPECT_TRUE(fresh.contains("CreatedAt"));

    JobDetailsEntity details;
    ASSERT_TRUE(details.setAttributes(
        R"({"future":1,"account":{"name":"Account","since":2020,"properties":{"name":{"type":"Text","value":"Lee"}}},)"
        R"("checklist":{"name":"Checklist","properties":{}},)"
        R"("categories":{"Material":[{"name":"Material"}],"Cutout":[{"name":"a"},{"name":"b"}]}})"));
    EXPECT_EQ(details.entries("Cutout")[1].name, "b");
    EXPECT_TRUE(details.entries("Tearout").empty());
    details.account->properties.clear();
    details.checklist.reset();
    // Categories keep their stored order, so the second one is "Cutout".
    details.categories->erase(details.categories->begin() + 1);

    const Json json = parse(details.attributes());
    // The stored text must not bring removed parts back: the properties are empty, the checklist
    // is null and one category is left. The keys "since" and "future", which the test never
    // touches through a member, are still written.
    EXPECT_EQ(json["account"].dump(), R"({"name":"Account","since":2020,"properties":{}})");
    EXPECT_EQ(json["checklist"], nullptr);
    EXPECT_EQ(json["categories"].size(), 1u);
    EXPECT_EQ(json["future"], 1);
}

} // namespace
