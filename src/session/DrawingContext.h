#pragma once

#include "model/entities/DrawingEntity.h"
#include "session/CommandUndoRedo.h"
#include "session/DrawingFindings.h"
#include "session/RecordSaver.h"

#include <QFuture>
#include <QImage>
#include <memory>
#include <stop_token>

namespace vardel {

class DrawnEdges;
class JobContext;
struct Adornments;

struct FoundElement {
    ElementPtr element, container; // null for what lies on the page itself
};

// One open page: the stored drawing with what the program knows about it while it is open.
class DrawingContext : public std::enable_shared_from_this<DrawingContext>
{
public:
    DrawingContext(JobContext &job, DrawingEntity entity);
    ~DrawingContext();

    JobContext &job;
    DrawingEntity entity;
    RecordSaver saver;
    CommandUndoRedo undoRedo;
    QImage thumbnail;
    std::shared_ptr<const Adornments> adornments; // null until they were computed
    std::shared_ptr<const DrawnEdges> edges; // of these adornments
    DrawingValidation validation; // of the last check
    quint64 changes = 0; // counts edits, so that a worker's late result is recognised

    // The page's own element; adornments hold copies with the same identities.
    FoundElement find(QUuid id) const;

    // The page as it was when last stored or computed from: one copy for all that works in the background.
    // Nobody changes it.
    std::shared_ptr<const DrawingEntity> snapshot() const;

    void activate(); // prepares the page for editing
    void save(); // after every change; returns at once
    void geometryChanged(); // what derives from the elements is computed again in the background
    void updateAdornments();
    bool isAdorned() const { return _adorned == _geometry; } // for the elements as they are now
    void whenAdorned(std::function<void()> function); // at once, or after the next run; not if the page goes
    void invalidateAdornments(const ElementList &modified); // until they are computed again
    void updateValidation(); // checks the page in the background
    bool hasErrors() const { return !validation.errors.empty() && !entity.isReferenceOnly; }
    void updateThumbnail();

private:
    struct Adorned {
        std::shared_ptr<const Adornments> adornments;
        std::shared_ptr<const DrawnEdges> edges;
    };
    static Adorned adorn(
        std::shared_ptr<const DrawingEntity> drawing, std::shared_ptr<const EdgeStyleSetEntity> styles,
        std::stop_token stop);
    QFuture<Adorned> adornInBackground(std::stop_token stop) const;
    void install(Adorned adorned);
    QFuture<QImage> paintInBackground(std::stop_token stop) const;

    mutable std::weak_ptr<const DrawingEntity> _snapshot;
    quint64 _geometry = 0; // counts its changes
    quint64 _adorned = 0; // the geometry of the last run
    std::vector<std::function<void()>> _waiting; // for its end
};

} // namespace vardel
