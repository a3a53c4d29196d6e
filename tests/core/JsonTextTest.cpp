/*
 * Checks how JSON text is read, written and compared, and how times turn into ticks and back.
 * Numbers that JSON cannot hold become null and come back as NaN. Broken or oversized text throws,
 * while an unreadable time gives 0.
 */
#include "core/JsonText.h"

#include <cmath>
#include <ctime>
#include <gtest/gtest.h>
#include <nlohmann/json.hpp>

using namespace vardel;

TEST(JsonText, FloatsAreShortAndReadBackEqual)
{
    // The shortest digits that give the same float are written, so 0.1f does not show its digits
    // as a double. Whole numbers keep a ".0".
    const std::pair<float, const char *> cases[]
        = {{0.1f, "0.1"}, {2, "2.0"}, {-104.61f, "-104.61"}, {1e-7f, "1e-07"}, {NAN, "null"}};
    for (const auto &[number, text] : cases) {
        EXPECT_EQ(dumpJson(jsonOf(number)), text);
        const float back = floatOf(parseJson(text));
        EXPECT_TRUE(back == number || (std::isnan(back) && std::isnan(number))) << text;
    }
}

TEST(JsonText, ReadsWhatOldFilesHold)
{
    // Bare NaN and Infinity become null, but the same letters inside a string stay, even behind an
    // escaped quote.
    const Json json = parseJson(R"({"x":NaN,"y":-Infinity,"NaN \" NaN":"NaN","Name":1,"name":2})");
    EXPECT_TRUE(json["x"].is_null() && json["y"].is_null());
    EXPECT_TRUE(std::isnan(floatOf(json["NaN \" NaN"])));
    // 1e39 is a valid double but beyond the largest float, about 3.4e38.
    for (const Json &endless : {Json("Infinity"), Json("-Infinity"), Json(1e39)})
        EXPECT_TRUE(std::isnan(floatOf(endless))) << endless;
    EXPECT_THROW(floatOf("x"), std::exception);
    // The exact spelling wins; only without one does a key match that differs in case.
    EXPECT_EQ(*findKey(json, "name"), 2);
    EXPECT_EQ(*findKey(json, "NAME"), 1);
    EXPECT_EQ(findKey(json, "other"), nullptr);
    EXPECT_THROW(parseJson("{\"x\":"), std::exception);
    // Nesting this deep has to end in an exception, not in an exhausted stack.
    EXPECT_THROW(parseOutsideJson(QByteArray(200000, '[')), std::exception);
}

TEST(JsonText, LongListsOfOthersTakeNoLongerThanTheirLength)
{
    const std::clock_t before = std::clock();
    constexpr int kCount = 400'000;
    // The last string holds an escaped quote and a bracket, which must neither end it nor count as
    // nesting.
    const Json list = parseOutsideJson(
        "[" + QByteArray("{},").repeated(kCount) + QByteArray("NaN,").repeated(kCount) + "\"\\\"[\"]");
    EXPECT_EQ(list.size(), 2 * kCount + 1);
    EXPECT_EQ(list.back(), "\"[");
    EXPECT_LT(std::clock() - before, 10 * CLOCKS_PER_SEC)
        << "a second at most, unless each value looks at all before it";
    EXPECT_THROW(parseOutsideJson("[" + QByteArray("0,").repeated(20'000'001) + "0]"), std::exception);
}

TEST(JsonText, TheOrderOfKeysMakesNoDifference)
{
    const QByteArray text = R"({"a":1,"b":[1,2]})";
    // 1.0 equals 1, and the order of keys is free, but that of a list is not. Broken text is
    // equivalent to nothing.
    EXPECT_TRUE(isJsonEquivalent(text, QByteArray(R"({"b":[1.0,2],"a":1})")));
    EXPECT_FALSE(isJsonEquivalent(text, QByteArray(R"({"b":[2,1],"a":1})")));
    EXPECT_FALSE(isJsonEquivalent(text, text.chopped(1)));
    EXPECT_TRUE(isJsonChildEquivalent("a", R"({"a":{"x":1},"b":1})", R"({"a":{"x":1},"b":2})"));
    EXPECT_TRUE(isJsonChildEquivalent("a", "{}", R"({"b":2})"));
    // A child that is null differs from one that is absent; two absent ones are the same.
    EXPECT_FALSE(isJsonChildEquivalent("a", R"({"a":null})", "{}"));
}

TEST(JsonText, TimesKeepTheirHundredNanoseconds)
{
    const std::pair<const char *, const char *> cases[]
        = {{"2026-12-23T05:08:50.1234567Z", "2026-12-23T05:08:50.1234567Z"},
           {"2026-12-23T05:08:50.5", "2026-12-23T05:08:50.5Z"},
           {"2026-12-23T07:08:50+02:00", "2026-12-23T05:08:50Z"},
           {"0001-01-01T00:00:00Z", "0001-01-01T00:00:00Z"}};
    for (const auto &[text, utc] : cases)
        EXPECT_EQ(isoFromTicks(ticksFromIso(text)), utc);

    // Without a zone it is UTC, also in the hour that the clocks here skip in spring.
    const QByteArray zone = qgetenv("TZ");
    // The zone belongs to the whole process, so it is put back below, and unset again if it was
    // not set. The checks between use EXPECT, which does not leave the test early.
    qputenv("TZ", "America/Santiago");
    EXPECT_EQ(isoFromTicks(ticksFromIso("2024-09-08T00:30:00.5")), "2024-09-08T00:30:00.5Z");
    EXPECT_EQ(isoFromTicks(ticksFromIso("2024-09-08")), "2024-09-08T00:00:00Z");
    zone.isNull() ? qunsetenv("TZ") : qputenv("TZ", zone);

    // Ticks are 100 nanoseconds counted from the start of the year 1, so the 0 for unreadable text
    // is also a real time.
    EXPECT_EQ(ticksFromIso("1970-01-01T00:00:00Z"), 621355968000000000);
    EXPECT_EQ(ticksFromIso("yesterday"), 0);
}
