#pragma once

#include "core/Rect.h"
#include "model/elements/Element.h"
#include "model/entities/DeviceRecords.h"
#include "model/entities/TypedEntity.h"

#include <QHash>
#include <memory>
#include <vector>

namespace vardel {

class CapturedPointElement;
class PlaneProjector;

// A page of a job: its elements, what was measured for it, and how measured points are brought onto it.
class DrawingEntity : public TypedEntity
{
public:
    using CapturedPoints = std::vector<std::shared_ptr<CapturedPointElement>>;
    static constexpr int kInvalidSequenceIndex = -1;
    static constexpr int kMinimumCalibrationPoints = 3;

    DrawingEntity();
    // The copy has elements of its own with the same identities, as a worker needs them.
    DrawingEntity(const DrawingEntity &other);
    DrawingEntity(DrawingEntity &&) noexcept = default;
    DrawingEntity &operator=(const DrawingEntity &other) { return *this = DrawingEntity(other); }
    DrawingEntity &operator=(DrawingEntity &&) noexcept = default;
    DrawingEntity duplicate() const; // a new page with the same content

    QString displayName() const;
    QString namelessDisplayName() const; // what it is called without a name
    int countElements() const;

    ElementList elements;
    CapturedPoints capturedPoints;
    std::vector<RawMeasurement> rawMeasurements;
    std::vector<ConfigurationSession> configurationSessions;
    Point3DSet calibrationPoints;
    double rotation = 0; // of the whole page since it was calibrated
    bool isNonCalibratedDrawing = true; // drawn by hand
    bool isReferenceOnly = false;
    bool isCNCSawPage = false;
    QString notes = QStringLiteral("");

    // Known while the page is open
    int sequenceIndex = kInvalidSequenceIndex;
    Points calibration2DPoints;

    bool addElement(const ElementPtr &element); // false: an equal text or measurement is there already
    void removeElement(const ElementPtr &element);
    bool removeElementByUuid(QUuid uuid);
    void copyElementsTo(DrawingEntity &target) const;
    void purgeDeletedOrBadElements();

    std::shared_ptr<CapturedPointElement> removeCapturedPoint(
        const CapturedPointElement &point); // the last one at its place
    void removeCapturedPoints(const CapturedPoints &points);
    void addRawMeasurement(RawMeasurement measurement);
    std::vector<RawMeasurement> rawMeasurementsRemoveRange(int count); // at least three stay
    std::optional<float> meanAltitude() const; // of the readings that calibrated the page
    void upsertConfigurationSession(const ConfigurationSession &session);
    bool knowsHead(const ConfigurationSession &session) const; // it measured here, or none did yet
    qint64 headMovedAt() const; // when it had its last place of this page; 0: it was never moved

    void rotateElements(double radians);
    void mirrorElements();
    void flipVerticalElements();
    void zeroZeroAlignElements(float deltaX, float deltaY);
    void finalizeForRendering();
    void finalizeElementGeometry();
    void updateElementBoundingBox();
    void updateElementWithCapturedPointsBoundingBox();
    const Rect &boundingBox() const { return _boundingBox; }
    const Rect &combinedBoundingBox() const { return _combinedBoundingBox; } // with the captured points

    std::vector<int> getAllElementEdgeStyles() const;
    void updateElementsWithEdgeStyleMap(const QHash<int, int> &styles); // a negative new style deletes

    bool hasProjector() const { return _projector || isNonCalibratedDrawing; }
    bool canCreateProjector() const;
    bool isSelfLeveled() const;
    void createProjector(); // unless it is there for these calibration points
    void clearProjector();
    void addCalibrationPoint(const Point3D &point);
    void removeCalibrationPoint() { calibrationPoints.removeLastPoint(); }
    Point transformPoint(const Point3D &point, bool shouldRotate) const; // missing without a projector
    Point3D reposition(const Point3D &point) const; // as measured from where the head was calibrated
    void addReposition(const Point3DSet &before, const Point3DSet &after);
    bool checkCalibrationIsCollinear() const;
    bool checkCalibrationPointsAreOverlapping() const;
    bool checkCalibrationDistanceGood() const;
    bool checkCalibrationAnglesGood() const;

protected:
    void fields(FieldArchive &ar) override;
    void read(const Json &json) override;

private:
    template <class F> void forEachAnywhere(F f) const; // elements, then captured points

    // What was learnt of the plane since its calibration, with that calibration: another program may have
    // calibrated the page anew and kept this, which then counts no more.
    struct StoredPlane;
    std::shared_ptr<const StoredPlane> plane() const; // null: nothing

    std::shared_ptr<PlaneProjector> _projector;
    std::vector<Point3D> _projectedPoints; // the calibration that it was made from
    std::shared_ptr<const StoredPlane> _storedPlane; // as it was read
    Rect _boundingBox, _combinedBoundingBox;
};

} // namespace vardel
