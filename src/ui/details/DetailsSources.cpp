/*
 * Gathers what the forms of the details are built from into one shared object: a section of fields
 * for each category, the texts of the templates and the states of the USA. It is handed out as
 * const, so readers share it without changing it.
 */
#include "ui/details/DetailsSources.h"

#include "core/TextOf.h"
#include "storage/Store.h"

namespace vardel {

Response<std::shared_ptr<const DetailsSources>> DetailsSources::read(const Store &store)
{
    const auto sources = std::make_shared<DetailsSources>();
    for (const char *category :
         {CategoryTemplate::kAccount, CategoryTemplate::kJobInfo, CategoryTemplate::kCustomer,
          CategoryTemplate::kChecklist, CategoryTemplate::kMaterial, CategoryTemplate::kCutout,
          CategoryTemplate::kTearout}) {
        auto form = CategoryTemplate::load(category);
        // One form that cannot be loaded fails the whole read, so a result holds all seven
        // categories.
        if (!form)
            return {RequestResult::Unavailable, vardel::textOf("Details_NoForm").arg(category)};
        DetailsSources::Form &kept = sources->forms[category];
        kept.summary = form->summary;
        kept.fields.type = FieldType::Section;
        kept.fields.fieldNameId = kept.fields.label = category;
        kept.fields.properties = std::move(form->properties);
    }
    sources->texts = TemplateTexts::load();
    const auto &countries = store.system->countries;
    const auto usa = std::ranges::find(countries, QStringLiteral("US"), &SystemBootstrap::Country::code);
    // Without such a country the states stay empty and the read still succeeds.
    if (usa != countries.end())
        sources->states = usa->states;
    return std::shared_ptr<const DetailsSources>(sources);
}

} // namespace vardel
