#pragma once

#include "core/Rect.h"
#include "model/entities/MarkUp.h"

#include <QImage>
#include <QVariantList>
#include <memory>

namespace vardel {

class EdgeStyleSetEntity;
class Units;
struct ConflictedJob;
struct DisplayList;
struct EntityConflict;
struct Store;

// One version of a drawing or of a layout, ready to be painted.
struct ConflictPicture {
    std::shared_ptr<const DisplayList> list; // null: there is nothing to draw
    std::shared_ptr<const EdgeStyleSetEntity> styles;
    Rect area; // the same for both versions, so that they lie at the same place
};

struct ConflictVersion {
    Q_GADGET
    Q_PROPERTY(vardel::ConflictPicture picture MEMBER picture CONSTANT)
    Q_PROPERTY(QImage photo MEMBER photo CONSTANT)
    Q_PROPERTY(vardel::SharedMarkUps markUps MEMBER markUps CONSTANT)
    Q_PROPERTY(QString note MEMBER note CONSTANT)
    Q_PROPERTY(bool isDeleted MEMBER isDeleted CONSTANT)
public:
    ConflictPicture picture;
    QImage photo;
    SharedMarkUps markUps; // on the photo
    QString note; // in a few words, what the picture shows
    bool isDeleted = false; // then there is nothing to show
};

// What a user is told of two versions to choose between them.
struct ConflictComparison {
    QVariantList facts; // maps of name, local, cloud and differs
    ConflictVersion local, cloud;
    QString error; // why there is no more than the facts
};

// Reads both versions and finds where they differ; never throws. Takes long for large pages: for workers.
ConflictComparison compareVersions(
    const Store &store, const ConflictedJob &job, const EntityConflict &conflict, const Units &units);

} // namespace vardel
