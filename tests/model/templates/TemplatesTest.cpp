/*
 * Loads the installed form templates and checks them as data: a field is found by its id however
 * deep it is nested, and the text keys that a form uses have an English translation. Both tests
 * read the files in the project's own folder, so an edit there can change their outcome. The
 * second test walks a form recursively and looks its keys up in a single table of texts.
 */
#include "model/templates/CategoryTemplate.h"
#include "model/templates/TemplateTexts.h"
#include "support/Paths.h"

#include <gtest/gtest.h>

using namespace vardel;

namespace {

const QString kFolder = projectFile("assets/templates/JobDetails/Data");

TEST(TemplatesTest, FieldsAreFoundInReadingOrderWhereverTheyAreNested)
{
    const auto cutout = CategoryTemplate::load(CategoryTemplate::kCutout, kFolder);
    ASSERT_TRUE(cutout);
    ASSERT_EQ(cutout->properties.size(), 1u);
    EXPECT_EQ(cutout->properties[0].optionProperties[0].second.size(), 12u);
    EXPECT_EQ(cutout->find("cutoutShapeCircularSize")->type, FieldType::FloatNumberUom);
    EXPECT_TRUE(cutout->find("reveal")->allowNegative);
    EXPECT_EQ(cutout->find("notes")->maxLength, 4096);
    // Comparing addresses shows that find points into the template's own vectors, so its result
    // must not outlive the template. Index 6 also pins the field as the seventh of the first
    // option.
    EXPECT_EQ(cutout->find("quantity"), &cutout->properties[0].optionProperties[0].second[6]);
    EXPECT_EQ(cutout->find("Reveal"), nullptr);
    EXPECT_EQ(cutout->find(""), nullptr);

    const auto material = CategoryTemplate::load(CategoryTemplate::kMaterial, kFolder);
    EXPECT_EQ(material->find("primaryEdgeName"), nullptr);
    EXPECT_EQ(material->find("edgeStyleSelection")->primaryEdgeName->label, "Primary Finished Edge Name");
    EXPECT_EQ(CategoryTemplate::load("Nothing", kFolder), std::nullopt);
}

void expectTexts(const std::vector<TemplateField> &fields, const TemplateTexts &texts)
{
    for (const TemplateField &field : fields) {
        EXPECT_NE(field.type, FieldType::Unknown) << field.fieldNameId.toStdString();
        // An empty key means that the field has no such text and passes; a filled one must have an
        // English entry.
        for (const QString &key :
             {field.label, field.placeholder, field.requiredMessage, field.onContent, field.offContent})
            EXPECT_TRUE(key.isEmpty() || texts.hasTranslation(key, "en")) << key.toStdString();
        for (const auto *nested :
             {&field.onProperties, &field.offProperties, &field.options, &field.properties})
            expectTexts(*nested, texts);
        // These lists are paired with the option that opens them, hence a loop apart from the
        // plain lists above.
        for (const auto &[option, nested] : field.optionProperties)
            expectTexts(nested, texts);
    }
}

TEST(TemplatesTest, EveryInstalledTemplateHasItsTexts)
{
    const TemplateTexts texts = TemplateTexts::load(kFolder + "/Resources.json");
    for (const char *category :
         {CategoryTemplate::kJobInfo, CategoryTemplate::kAccount, CategoryTemplate::kCustomer,
          CategoryTemplate::kChecklist, CategoryTemplate::kMaterial, CategoryTemplate::kCutout,
          CategoryTemplate::kTearout}) {
        const auto form = CategoryTemplate::load(category, kFolder);
        ASSERT_TRUE(form) << category;
        EXPECT_EQ(form->category, category);
        expectTexts(form->properties, texts);
    }
    EXPECT_EQ(texts.getPrintLabel("Account Phone"), "Acct Phone");
    EXPECT_EQ(texts.getPrintLabel("Customer Phone"), "Customer Phone");
    EXPECT_EQ(texts.getPrintLabel("Unknown"), "Unknown");
    EXPECT_FALSE(texts.hasTranslation("Notes", "fr"));
    // Text that cannot be parsed leaves a usable table, which hands the key back as the text.
    EXPECT_EQ(TemplateTexts("{").getStringResource("Notes"), "Notes");
}

} // namespace
