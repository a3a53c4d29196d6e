#pragma once

#include "model/entities/TypedEntity.h"

#include <QList>

namespace vardel {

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
    void fields(FieldArchive &ar) override;
};

} // namespace vardel
