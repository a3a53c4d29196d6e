#pragma once

#include "adornments/Adornments.h"
#include "core/Geometry.h"

namespace vardel {

inline constexpr float kReferenceLineOffset = 1; // from an edge to the point that marks its outside
inline constexpr float kEdgeAngleTolerance = 10; // degrees by which one edge may bend
inline constexpr float kSameSideTolerance
    = LineElement::kDistanceToleranceForEdge; // tops farther apart are two
inline constexpr float kShortestSide = geometry::kOneInch - 5e-5f; // an inch, also one that lies askew

// One computation. Each step reads what those before it have added to the result.
struct AdornmentRun {
    explicit AdornmentRun(const AdornmentContext &context);

    void checkStop() const; // throws AdornmentsStopped

    const AdornmentContext &context;
    const ElementList elements; // of the page, flattened
    Adornments result;
    std::vector<ElementList> sources; // for each shape the elements that it was built from
};

class AdornmentsStopped : public std::exception
{
public:
    const char *what() const noexcept override { return "Stopped"; }
};

// The steps in their order
void findShapes(AdornmentRun &run);
void findEdgeLines(AdornmentRun &run);
void findContiguousBreaks(AdornmentRun &run);
void findLineAngles(AdornmentRun &run);
void findIntersections(AdornmentRun &run);
void findEdgeStyleLabels(AdornmentRun &run);
void findDimensions(AdornmentRun &run);

// The edges that belong to no shape may still close some among themselves.
void addRemainingEdges(AdornmentRun &run, const LineEdges &edges);

bool isForReference(const ElementList &outline, const EdgeStyleSetEntity &styles); // such as a cabinet

// Puts the reference point beside the edge, outside of the polygon if there is one.
void setLineEdgeRefPoint(LineEdge &edge, const Polygon *polygon);

} // namespace vardel
