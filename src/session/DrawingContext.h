#pragma once

#include "model/entities/DrawingEntity.h"
#include "session/CommandUndoRedo.h"
#include "session/DrawingFindings.h"
#include "session/PageWriter.h"

#include <QFuture>
#include <QImage>
#include <memory>
#include <stop_token>

namespace vardel {

class JobContext;
struct Adornments;

// One open page: the stored drawing with what the program knows about it while it is open.
class DrawingContext : public std::enable_shared_from_this<DrawingContext>
{
public:
    DrawingContext(JobContext &job, DrawingEntity entity);
    ~DrawingContext();

    JobContext &job;
    DrawingEntity entity;
    CommandUndoRedo undoRedo;
    QImage thumbnail;
    std::shared_ptr<const Adornments> adornments; // null until they were computed
    DrawingValidation validation; // of the last check
    quint64 changes = 0; // counts edits, so that a worker's late result is recognised

    void activate(); // prepares the page for editing
    void save(); // after every change; returns at once. The user is told when the page could not be stored
    Response<> waitUntilSaved(); // how the latest save ended
    void geometryChanged(); // what derives from the elements is computed again in the background
    void updateAdornments();
    void invalidateAdornments(const ElementList &modified); // until they are computed again
    void updateValidation(); // checks the page in the background
    bool hasErrors() const { return !validation.errors.empty() && !entity.isReferenceOnly; }
    void updateThumbnail();

private:
    QFuture<std::shared_ptr<const Adornments>> adornInBackground(std::stop_token stop) const;
    QFuture<QImage> paintInBackground(std::stop_token stop) const;

    quint64 _geometry = 0; // counts its changes
    QFuture<SaveResult> _stored; // of the latest save
    std::stop_source _isSuperseded;
};

} // namespace vardel
