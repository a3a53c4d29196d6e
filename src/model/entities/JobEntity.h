#pragma once

#include "model/entities/TypedEntity.h"

#include <QList>

namespace vardel {

class FieldArchive;

// The root of one templating assignment; drawings, layouts, photos and job details are its children.
class JobEntity : public TypedEntity
{
public:
    JobEntity();

    QList<QUuid> drawingSequence; // page order
    QUuid edgeStyleSetId;
    int formatVersion = 0;
    int jobStatusId = 0;
    QString reference;
    QUuid stagingAddressId;
    QUuid jobDetailsId;
    QString notes = QStringLiteral("");

protected:
    void write(Json &json) const override;
    void read(const Json &json) override;

private:
    void fields(FieldArchive &ar);
};

} // namespace vardel
