#pragma once

#include "core/Matrix3x3.h"
#include "core/Point.h"

#include <QQuaternion>
#include <QVector3D>
#include <memory>

namespace vardel {

// A move of the measuring head: brings points measured after it into the frame from before. It is worked out
// from the same three points, measured before and after.
class Transformation
{
public:
    Transformation(const Point3DSet &before, const Point3DSet &after);

    Point3D transform(const Point3D &point) const;

private:
    QQuaternion _turn;
    QVector3D _translation;
};

// What happened to a page and to the measuring head since the page was calibrated.
struct PlaneHistory {
    struct Reposition {
        Point3DSet before, after; // the same places, measured before and after the head was moved
    };
    std::vector<Reposition> repositions;
    bool isMirrored = false;
    double turn = 0;
    Point shift{0, 0};
};

// Turns measured points into points on the page.
class PlaneProjector
{
public:
    virtual ~PlaneProjector() = default;
    virtual std::shared_ptr<PlaneProjector> clone() const = 0;

    void addReposition(const Point3DSet &before, const Point3DSet &after);
    const PlaneHistory &history() const { return _history; }
    void setHistory(const PlaneHistory &history);

    // The measured point in the frame of the calibration, whatever moves of the head came after that. What is
    // kept for a later move must be this point, not the one that the head reported.
    Point3D reposition(Point3D point) const;
    Point transform(const Point3D &point) const
    {
        const Point onPage = project(reposition(point));
        return (_history.isMirrored ? Point{-onPage.x, onPage.y} : onPage)
            .rotated({0, 0}, _history.turn)
            .moved(_history.shift.x, _history.shift.y);
    }
    void addShift(Point shift) // the page has got another origin
    {
        _history.shift = _history.shift.moved(shift.x, shift.y);
    }
    void addMirror(double axis); // the page was flipped over the line through its origin in this direction

protected:
    virtual Point project(const Point3D &point) const = 0;

private:
    PlaneHistory _history;
    std::vector<Transformation> _transformations; // of its repositions
};

Point mirrored(Point point, double axis); // over that line

// For a head that stands level: drops the height.
class LeveledProjector : public PlaneProjector
{
public:
    std::shared_ptr<PlaneProjector> clone() const override
    {
        return std::make_shared<LeveledProjector>(*this);
    }

protected:
    Point project(const Point3D &point) const override;
};

// Fits a plane through the calibration points. The first one becomes the page's origin, the second lies on
// its positive x axis, the third on the positive y side. Throws std::out_of_range for fewer than three.
class LeastSquaresProjector : public PlaneProjector
{
public:
    explicit LeastSquaresProjector(const Point3DSet &calibrationPoints);
    std::shared_ptr<PlaneProjector> clone() const override
    {
        return std::make_shared<LeastSquaresProjector>(*this);
    }

    const Point3D &normal() const { return _normal; }

    static Matrix3x3 buildMatrix(const Point3DSet &points); // how the points scatter about their barycentre

protected:
    Point project(const Point3D &point) const override;

private:
    Point projectOnReferencePlane(const Point3D &point) const;

    Point3D _normal;
    double _baseRotation = 0;
    float _baseXOffset = 0, _baseYOffset = 0;
    bool _shouldFlipY = false;
};

} // namespace vardel
