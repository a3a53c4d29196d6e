/*
 * Turns a job and its details into the labelled values of an export and compares them with the
 * expected texts. The helper is built from a job, optional details, the user's company and the
 * units. It is then asked for the materials and cutouts of a page, and for single values as text.
 */
#include "session/JobDetailsExportHelper.h"

#include "model/entities/JobDetailsEntity.h"
#include "model/entities/JobEntity.h"
#include "model/templates/CategoryTemplate.h"
#include "storage/UserState.h"

#include <gtest/gtest.h>

using namespace vardel;

namespace {

using Type = PropertyValueType;

// kYard serves as the id of a user and of two addresses, so only the type of a property can tell
// which of them is meant.
const QUuid kPage = QUuid::createUuid(), kOther = QUuid::createUuid(), kYard = QUuid::createUuid();

// The business address in Dover is there to be passed over: a staging address with the same id has
// to give "Salem".
std::shared_ptr<const UserState> user()
{
    auto company = std::make_shared<CompanyBootstrap>();
    company->users.append(CompanyUser{kYard, "ada@example.com", "Ada", "Stone"});
    company->addresses.append(Address{kYard, AddressType::Business, "", "", "Dover", "", "", "", ""});
    company->addresses.append(Address{kYard, AddressType::Staging, "", "", "Salem", "", "", "", ""});
    auto state = std::make_shared<UserState>();
    state->company = std::move(company);
    return state;
}

// Kind, pages and brand lie one level down, within the "cutoutType" property. The pages of a
// material lie directly in its category, so the helper has to look in both places.
Category cutout(const QString &kind, const QList<QUuid> &pages, const QString &brand)
{
    const PropertyMap fields{
        {"radioOption", {Type::Text, kind}},
        {"location", {Type::DrawingIds, pages}},
        {"brand", {Type::Text, brand}}};
    return {"Cutout", {{"cutoutType", {Type::Properties, fields}}}};
}

Category material(const QList<QUuid> &pages)
{
    return {
        "Material", {{"thickness", {Type::Uom, UomValue{3, 1}}}, {"drawings", {Type::DrawingIds, pages}}}};
}

TEST(JobDetailsExportHelper, GivesEachPageItsMaterialsAndCutouts)
{
    JobEntity job;
    job.name = "Miller";
    JobDetailsEntity details;
    details.account = Category{"Account", {{"accountName", {Type::Text, "Hill Homes"}}}};
    // Each list ends with an empty entry, which names no page and so may not turn up for one. Of
    // the materials kPage has the first and kOther has both.
    details.categories = JobDetailsEntity::Categories{
        {"Material", {material({kPage, kOther}), material({kOther}), {"Material", {}}}},
        {"Cutout",
         {cutout("cutoutSink", {kPage}, "old"),
          cutout("cutoutCooktop", {kOther}, ""),
          cutout("cutoutSink", {kPage, kOther}, "new"),
          {"Cutout", {}}}},
        {"Garden", {{}}}};
    const JobDetailsExportHelper helper(job, &details, user(), Units());

    ASSERT_EQ(helper.jobInfo.size(), 3u);
    EXPECT_EQ(helper.propertyToString(helper.jobInfo[0]), "Miller");
    EXPECT_EQ(helper.jobInfo[1].label, "Job Ref");
    EXPECT_EQ(helper.propertyToString(helper.jobInfo[1]), "");
    ASSERT_EQ(helper.accountInfo.size(), 1u);
    EXPECT_EQ(helper.additionalDetails.size(), 2u) << "there is no form for a garden";

    EXPECT_EQ(helper.findMaterialsForDrawing(kPage).size(), 1u);
    EXPECT_EQ(helper.findMaterialsForDrawing(kOther).size(), 2u);
    // Two sinks name this page, and they come in the order they were entered, "old" before "new".
    // The cooktop belongs to kOther alone.
    const auto cutouts = helper.findCutoutsForDrawing(kPage);
    ASSERT_EQ(cutouts.size(), 2u) << "the shop cuts both sinks";
    for (const auto &[index, brand] : {std::pair(0, "old"), std::pair(1, "new")}) {
        const auto &[name, values] = cutouts[index];
        EXPECT_EQ(name, "Sink");
        ASSERT_EQ(values.size(), 3u);
        // The stored word "cutoutSink" is written as "Sink", both in the title and as a value.
        EXPECT_EQ(values[0].label + ": " + helper.propertyToString(values[0]), "Cutout Type: Sink");
        EXPECT_EQ(values[2].label, "Brand");
        EXPECT_EQ(helper.propertyToString(values[2]), brand);
    }
    // The cooktop and the second sink, which lies on both pages.
    EXPECT_EQ(helper.findCutoutsForDrawing(kOther).size(), 2u);

    // Details may be null; what is told about the job comes from the job itself and is still
    // complete.
    const JobDetailsExportHelper bare(job, nullptr, user(), Units());
    EXPECT_EQ(bare.jobInfo.size(), 3u);
}

TEST(JobDetailsExportHelper, WritesEachKindOfValue)
{
    const JobDetailsExportHelper helper({}, nullptr, user(), Units(UnitType::Centimeters, 1, 16));
    const auto form = std::make_shared<const CategoryTemplate>(*CategoryTemplate::load("Cutout"));
    const PropertyMap toggle{{"isOn", {Type::Bool, true}}, {"brand", {Type::Text, "Oak"}}};
    // Lengths are held in centimeters. A unit given with the value decides how it is written, as
    // 12.7 becomes "127 mm", and without one the helper's own unit is used. Sizes are written with
    // the second number first, so 80 and 50 give "50 cm x 80 cm". Ids that the company does not
    // know give an empty text. In an address a blank first line also drops the second, and a state
    // alone is not written.
    const struct {
        Property property;
        QString text;
    } cases[] = {
        {{Type::Text, {}}, ""},
        {{Type::Bool, false}, "False"},
        {{Type::Integer, 4}, "4"},
        {{Type::Size, SizeValue{80, 50}}, "50 cm x 80 cm"},
        {{Type::Uom, UomValue{2.54f, {}}}, "2.54 cm"},
        {{Type::Uom, UomValue{2.54f, 2}}, "1\""}, // in the unit it was entered in
        {{Type::Uom, UomValue{12.7f, 3}}, "127 mm"},
        {{Type::Uom, UomValue{1.25f, 3}}, "12.5 mm"},
        {{Type::UserId, kYard}, "Ada Stone"},
        {{Type::StagingAddressId, kYard}, "Salem"},
        {{Type::UserId, kPage}, ""},
        {{Type::DrawingIds, QList<QUuid>{kPage}}, ""},
        {{Type::Strings, QStringList{"a", "b"}}, "a, b"},
        {{Type::AddressUS, AddressUSValue{"1 Elm St", "Unit 2", "Salem", "MA", "01970"}},
         "1 Elm St Unit 2\nSalem, MA 01970"},
        {{Type::AddressUS, AddressUSValue{" ", "Unit 2", "Salem", "", ""}}, "\nSalem"},
        {{Type::AddressUS, AddressUSValue{"", "", "", "CA", " "}}, ""},
        {{Type::Properties, toggle}, "True    Brand: Oak\n"},
        {{Type::Properties, PropertyMap{{"radioOption", {Type::Text, "cutoutShapeRectangular"}}}},
         "Rectangular"},
    };
    for (const auto &[property, text] : cases)
        EXPECT_EQ(helper.propertyToString({"", property, form}), text);
}

TEST(JobDetailsExportHelper, AMaterialInOneLineTellsOnlyWhatWasEntered)
{
    // Builds details with a single material on kPage and returns its line. Its list of pages is
    // filled in too, but must leave no trace in the text.
    const auto lineOf = [](const UomValue &thickness, const SizeValue &slab, const PropertyMap &subtop) {
        JobDetailsEntity details;
        details.categories = JobDetailsEntity::Categories{
            {"Material",
             {{"Material",
               {{"thickness", {Type::Uom, thickness}},
                {"color", {Type::Text, "Nero Assoluto"}},
                {"slabSize", {Type::Size, slab}},
                {"drawings", {Type::DrawingIds, QList<QUuid>{kPage}}},
                {"subtop", {Type::Properties, subtop}}}}}}};
        const JobDetailsExportHelper helper({}, &details, user(), Units(UnitType::Centimeters, 1, 16));
        return helper.enteredInOneLine(helper.findMaterialsForDrawing(kPage).at(0));
    };
    const Property plywood{Type::Text, "Plywood"}, thin{Type::Uom, UomValue{1.8f, 3}};
    // Empty measures are left out, and a subtop that is switched off takes its description with
    // it.
    EXPECT_EQ(lineOf({}, {}, {{"isOn", {Type::Bool, false}}, {"description", plywood}}), "Nero Assoluto");
    // With the subtop switched on its entries follow their heading, but the customerSupplied value
    // of false is not mentioned. The thickness of 1.8 keeps its own unit and becomes "18 mm"
    // beside the slab's centimeters.
    EXPECT_EQ(
        lineOf(
            {3, {}}, {320, 160},
            {{"isOn", {Type::Bool, true}},
             {"description", plywood},
             {"thickness", thin},
             {"customerSupplied", {Type::Bool, false}}}),
        "3 cm Nero Assoluto 160 cm x 320 cm Subtop/Buildup Plywood 18 mm");
}

} // namespace
