#pragma once

#include "model/entities/JobDetailValues.h"
#include "model/entities/TypedEntity.h"

namespace vardel {

// What a shop notes about a job beside its drawings, entered in the forms of the templates.
class JobDetailsEntity : public TypedEntity
{
public:
    JobDetailsEntity();

    std::optional<Category> account, customer, jobInfo, checklist;
    // "Material", "Cutout" and "Tearout" with as many entries as the job has; none: never filled in.
    using Categories = std::vector<std::pair<QString, std::vector<Category>>>;
    std::optional<Categories> categories;
    QString formatVersion = QStringLiteral("1.0.0");

    const std::vector<Category> &entries(const QString &category) const;

protected:
    void fields(FieldArchive &ar) override;
    bool keepsForms() const override { return true; }
};

} // namespace vardel
