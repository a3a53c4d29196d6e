#pragma once

#include "model/templates/TemplateField.h"

#include <optional>

namespace vardel {

// The form of one part of a job's details. The program brings seven, as files.
struct CategoryTemplate {
    static constexpr const char *kJobInfo = "JobInfo", *kAccount = "Account", *kCustomer = "Customer",
                                *kChecklist = "Checklist", *kMaterial = "Material", *kCutout = "Cutout",
                                *kTearout = "Tearout";

    // None when it cannot be read, which is logged. Without a folder the installed one is used.
    static std::optional<CategoryTemplate> load(const QString &category, const QString &folder = {});

    void fields(FieldArchive &ar);
    const TemplateField *find(const QString &fieldNameId) const; // wherever it is nested; null: none

    QString category;
    QString fieldNameId;
    QString summary; // a line with "{fieldNameId}" in the places of values; empty: has none
    std::vector<TemplateField> properties;
};

// Job details: the folder with the templates and their texts.
QString jobDetailsFolder();

} // namespace vardel
