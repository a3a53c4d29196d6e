/*
 * Checks that the mark-ups of a photo survive reading and writing, and how video formats are
 * compared and named. A stored list is read into typed shapes and written back, including entries
 * that have no typed shape. If a mark-up cannot be read, the read fails and the photo gives back
 * the original text.
 */
#include "model/entities/PhotoEntity.h"

#include "model/entities/VideoEncoding.h"

#include <gtest/gtest.h>
#include <nlohmann/json.hpp>

using namespace vardel;

namespace {

Json parse(const QByteArray &text)
{
    return Json::parse(text.begin(), text.end());
}

// One of each kind, as other programs write them.
const QByteArray kMarkUps = R"([
    {"canvasWidth":800.0,"canvasHeight":600.0,"size":4.0,"color":{"a":128,"r":255,"g":255,"b":0},"type":4,
     "id":7,"inkPoints":[{"position":{"x":1.0,"y":2.0},"pressure":0.5,"tiltX":0.0,"tiltY":0.1,
     "timeStamp":18000000000000000000}],
     "pointTransform":{"m11":1.0,"m12":0.0,"m21":0.0,"m22":1.0,"m31":5.0,"m32":6.5,"isIdentity":false}},
    {"note":"of no kind"},
    {"canvasWidth":800.0,"canvasHeight":600.0,"size":1.0,"color":{"a":255,"r":0,"g":0,"b":0},"type":8,
     "tag":"11111111-2222-3333-4444-555555555555","points":[{"x":1.0,"y":2.0},{"x":3.0,"y":4.0}]},
    {"canvasWidth":800.0,"canvasHeight":600.0,"size":1.0,"color":{"a":255,"r":0,"g":0,"b":0},"type":16,
     "tag":"11111111-2222-3333-4444-555555555555","width":10.0,"height":20.5,"transform":{"centerX":1.0,
     "centerY":2.0,"translateX":3.0,"translateY":4.0,"rotation":45.0}},
    {"canvasWidth":800.0,"canvasHeight":600.0,"size":1.0,"color":{"a":255,"r":0,"g":0,"b":0},"type":32,
     "tag":"11111111-2222-3333-4444-555555555555","position":{"x":1.0,"y":2.0},"text":"Sink"},
    {"canvasWidth":800.0,"canvasHeight":600.0,"size":1.0,"color":{"a":255,"r":0,"g":0,"b":0},"type":64,
     "tag":"11111111-2222-3333-4444-555555555555",
     "lines":[{"startPoint":{"x":1.0,"y":2.0},"endPoint":{"x":3.0,"y":4.0}}]},
    {"canvasWidth":800.0,"canvasHeight":600.0,"size":1.0,"color":{"a":255,"r":0,"g":0,"b":0},"type":128,
     "tag":"11111111-2222-3333-4444-555555555555","position":{"x":1.0,"y":2.0},"content":"<svg/>",
     "width":30,"height":40}])";

TEST(PhotoEntityTest, MarkUpsOfEveryKindKeepTheirStoredForm)
{
    PhotoEntity photo;
    ASSERT_TRUE(photo.setAttributes(R"({"serializableMarkUps":)" + kMarkUps + "}"));
    // Seven entries are stored and six are typed, so index 3 below is the text box, the fifth
    // stored entry.
    ASSERT_EQ(photo.markUps.size(), 6u);
    EXPECT_EQ(std::get<InkStroke>(photo.markUps[0].shape).pointTransform.dy(), 6.5);
    EXPECT_EQ(std::get<MarkUpTextBox>(photo.markUps[3].shape).text, "Sink");
    // The kind may also be stored by name: "Highlighter" reads the same as 4.
    PhotoEntity named;
    ASSERT_TRUE(named.setAttributes(
        R"({"serializableMarkUps":)"
        + QByteArray(kMarkUps).replace(R"("type":4,)", R"("type":"Highlighter",)") + "}"));
    EXPECT_EQ(named.markUps, photo.markUps);

    Json expected = parse(kMarkUps);
    // The writer leaves out "isIdentity", so it is taken from the expected text.
    expected[0]["pointTransform"].erase("isIdentity");
    const Json written = parse(photo.attributes())["serializableMarkUps"];
    ASSERT_EQ(written.size(), expected.size());
    // Converting to nlohmann::json sorts the keys, which leaves only the contents to compare.
    // Going by index also checks that the entry without a type is still second.
    for (size_t i = 0; i < written.size(); ++i) // whatever the order of the keys
        EXPECT_EQ(nlohmann::json(written[i]), nlohmann::json(expected[i]));
}

TEST(PhotoEntityTest, APhotoWithAnUnknownMarkUpIsKeptAsItIs)
{
    // 0, 7 and 256 are no kinds; 7 shows that a sum of single bits is not accepted either. The
    // last two strings add a further key behind the type, with a number far out of range for a
    // width or an id.
    for (const QByteArray type : {"0", "7", "256", R"(128,"width":1e52)", R"(1,"id":-1e300)"}) {
        const QByteArray text = R"({"serializableMarkUps":[{"type":)" + type + "}]}";
        PhotoEntity photo;
        EXPECT_FALSE(photo.setAttributes(text));
        EXPECT_EQ(photo.attributes(), text);
    }
}

TEST(VideoEncodingTest, FormatsDifferBySizeAndWholeFrameRate)
{
    const auto format = [](quint32 width, quint32 height, quint32 numerator, quint32 denominator) {
        VideoEncoding encoding;
        encoding.width = width, encoding.height = height;
        encoding.frameRateNumerator = numerator, encoding.frameRateDenominator = denominator;
        return encoding;
    };
    // The rate is cut to a whole number before comparing: 30000 / 1001 is 29.97 and counts as 29,
    // not 30.
    EXPECT_EQ(format(1920, 1080, 30000, 1001), format(1920, 1080, 29, 1));
    EXPECT_FALSE(format(1920, 1080, 30, 1) == format(1920, 1080, 29, 1));
    // The number in brackets is the aspect ratio, 1280 / 720 = 1.777..., rounded to two places.
    EXPECT_EQ(format(1280, 720, 30, 1).friendlyName(true), "1280x720 [1.78] 30 FPS");
    // A denominator of zero gives a rate of 0 instead of a division by zero.
    EXPECT_EQ(format(1280, 720, 30, 0).frameRate(), 0u);
}

} // namespace
