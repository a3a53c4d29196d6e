#pragma once

#include "shapes/Grouping.h"
#include "shapes/ShapeBuilder.h"

namespace vardel {

// One build on its way through the stages, which are called in the order given here.
struct ShapeBuild {
    const BuildOptions &options;
    const BuildContext &context;
    ElementList elements; // copies of those of the page; in the end what no shape has taken
    QSet<QUuid> cutoutParts = {}; // lines and arcs that were drawn as parts of a cutout
    ElementList drawn = {}; // copies of the lines and arcs before any of them was shortened or taken out
    ElementList seams = {}; // copies of the lines and arcs in their style, also of parts of seams
    ElementList seamedSides = {}; // those of them that are sides
    ElementList seamsSetAside = {}; // since they lead along common sides
    ElementList drawnOver = {}; // lines and arcs, or parts of them, that lay on others and were taken out
    VertexMap vertexMap = {}; // of the whole page
    WorkShapes shapes = {};
    // Outlines with lines across them. That is an error unless they are openings.
    std::vector<std::pair<WorkShapePtr, ShapeBuilderException>> divided = {};
    std::vector<Polygon> notches = {}; // what ran over the edges of shapes and was cut out there
    WorkShapes incompleteShapes = {}; // groups that do not close

    void checkCancelToken() const
    {
        if (context.stop.stop_requested())
            throw BuildCancelled();
    }
};

void cleanUpElements(ShapeBuild &build);
void identifyAndCreateShapes(ShapeBuild &build);
void processShapes(ShapeBuild &build, std::vector<DisplayError> &errorsToDisplay);
void inflate(ShapeBuild &build); // outlines and cutouts as sawn
void generateShapeElements(const ShapeBuild &build, BuildResult &result);

// Step of cleanUpElements. A seam, or a part of it, that leads along the common side of pieces cuts nothing:
// it is taken out of the list, and both get it in the end.
void setAsideSeamsOfSides(ElementList &elements, ShapeBuild &build);

// Step of identifyAndCreateShapes. Lines for reference that would lead an outline astray, such as the old
// wall beside a straight scribe: they lie within the stone or beyond it.
ElementList findStrayReferences(const ShapeBuild &build);

// Steps of processShapes
void separateTouchingOutlines(ShapeBuild &build);
void reorderVerticesClockwiseAndBuildPolygon(ShapeBuild &build); // leaves only shapes that close
void convertCounterTopCutOutsToDropIns(ShapeBuild &build);
void addTopLevelDropInsAndEllipsesToNonOutlineElements(ShapeBuild &build);
void convertIncompleteShapesToNonOutlineElements(ShapeBuild &build); // throws for what lies in no piece
void addNonOutlineElementsToShapes(ShapeBuild &build);
void importElementsFromIncompleteShapes(ShapeBuild &build, WorkShape &shape);
void returnSeamsWithinPieces(ShapeBuild &build); // which have become one along them
void splitShapesWithSeams(ShapeBuild &build);
void seamCommonSides(ShapeBuild &build); // of pieces that lie against each other along a seam

} // namespace vardel
